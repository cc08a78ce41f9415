import logo from '../../../resources/icon.svg'
import styles from './Cards.module.css'

/** The name that the platform's site has on cards. */
export const BRAND = { name: 'Zerva', icon: logo }

export const Brand = () => (
  <span className={styles.site}>
    <img src={BRAND.icon} alt="" draggable={false} />
    {BRAND.name}
  </span>
)
