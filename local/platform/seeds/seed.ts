import { boardGames } from './board-games'
import { bookNight } from './book-night'
import { cityWalks } from './city-walks'
import { Community, type Seed } from './community'
import { discoverable } from './discoverable'
import { people } from './people'

const seeds: readonly Seed[] = [people, boardGames, cityWalks, bookNight, discoverable]

/** What the platform knows on its first day: a small community that has been talking lately. */
export function plantSeeds(demoPassword?: string) {
  const community = new Community(demoPassword)
  for (const plant of seeds) plant(community)
  return community.finish()
}
