import { followDevices } from './devices'
import type { EngineLink, VisitParams } from './messages'
import { Visit } from './visit'

declare const engineLink: EngineLink

const { tell, listen } = engineLink
let visit: Visit | undefined

listen((name, ...values) => {
  if (name === 'init') {
    visit?.end('initialised again')
    visit = new Visit(values[0] as VisitParams, tell)
  } else if (visit) Reflect.apply(visit[name], visit, values)
})
followDevices((inputs, outputs) => tell('devices', inputs, outputs))
