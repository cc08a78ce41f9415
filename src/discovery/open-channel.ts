import { URL_SOURCE } from '#common/url-source'
import { RouteService } from '../channels/entering/route-service'
import { placeNow } from '../channels/visit/place'
import { LatestLoad } from '../services/latest-load'
import { getSingleInstance } from '../services/service-look-up'
import { LoginService } from '../signin/login-service'

const choices = new LatestLoad()

/** Whoever isn't signed in does that first. Only his last choice counts, wherever he has made it. */
export async function openChannel(id: number): Promise<void> {
  const isWanted = choices.start()
  const isStillThere = placeNow()
  const loginService = getSingleInstance(LoginService)
  const isSignedIn = (await loginService.check()) || (await loginService.showLogin())
  if (!isSignedIn || !isWanted() || !isStillThere()) return
  getSingleInstance(RouteService).jumpFirstChannel(id, URL_SOURCE.发现页频道卡片)
}
