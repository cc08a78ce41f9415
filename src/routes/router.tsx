import { Navigate, Outlet } from 'react-router'
import { Discover } from '../discovery/Discover'
import { BaseWindowLayout } from '../layouts/BaseWindowLayout'
import { Home, RoomSkeleton } from '../layouts/channel-views'
import { EmptyChannel } from '../layouts/EmptyChannel'
import { EmptyPlaceholder } from '../layouts/EmptyPlaceholder'
import { ErrorBaseWindowLayout } from '../layouts/ErrorBaseWindowLayout'
import { MainLayout } from '../layouts/MainLayout'
import { createRouter } from './create-router'
import {
  channelEnterPreCheck,
  discoverRouteGurad,
  firstChannelRouteGuard,
  homeRouteGurad,
} from './guards'
import { channelPreload, firstChannelBeforeEnter, hasEnterChannel } from './steps'

const toDiscovery = <Navigate to="/channel/discover" replace />

/** Its first load begins here, before the page is drawn, and waits for the page's start. */
export const router = createRouter([
  {
    path: '/',
    element: (
      <BaseWindowLayout>
        <MainLayout />
      </BaseWindowLayout>
    ),
    errorElement: <ErrorBaseWindowLayout />,
    children: [
      { index: true, element: toDiscovery, routeGurad: homeRouteGurad },
      {
        path: 'channel/',
        element: <Outlet />,
        children: [
          { index: true, element: toDiscovery, routeGurad: discoverRouteGurad },
          { path: 'discover', element: <Discover />, routeGurad: discoverRouteGurad },
          {
            path: ':firstChannelId',
            element: <EmptyChannel />,
            loadingElement: <EmptyPlaceholder isLoading />,
            routeGurad: firstChannelRouteGuard,
            beforeRouteEnter: firstChannelBeforeEnter,
          },
          {
            path: ':firstChannelId/:secondChannelId',
            element: <Home />,
            loadingElement: <RoomSkeleton />,
            routeGurad: channelEnterPreCheck,
            beforeRouteEnter: channelPreload,
            afterRouteEnter: hasEnterChannel,
          },
        ],
      },
      { path: '*', element: toDiscovery },
    ],
  },
])
