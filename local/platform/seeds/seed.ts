import { activities } from './activities'
import { boardGames } from './board-games'
import { bookNight } from './book-night'
import { cityWalks } from './city-walks'
import { Community, type Seed } from './community'
import { discoverable } from './discoverable'
import { gameNights } from './game-nights'
import { greetings } from './greetings'
import { links } from './links'
import { lotteries } from './lotteries'
import { management } from './management'
import { manyRooms } from './many-rooms'
import { members } from './members'
import { noticeBoard } from './notice-board'
import { people } from './people'
import { photos } from './photos'
import { reactions } from './reactions'
import { robots } from './robots'
import { sideBar } from './side-bar'
import { toDos } from './to-dos'
import { voiceRooms } from './voice-rooms'
import { waysIn } from './ways-in'

const seeds: readonly Seed[] = [
  people,
  boardGames,
  gameNights,
  noticeBoard,
  cityWalks,
  links,
  bookNight,
  discoverable,
  sideBar,
  lotteries,
  toDos,
  activities,
  manyRooms,
  members,
  management,
  photos,
  reactions,
  voiceRooms,
  greetings,
  robots,
  // Last, for it gives the others their doors.
  waysIn,
]

/** What the platform knows on its first day: a small community that has been talking lately. */
export function plantSeeds(demoPassword?: string) {
  const community = new Community(demoPassword)
  for (const plant of seeds) plant(community)
  return community.finish()
}
