import { Service } from '../services/service-base'

/**
 * Answers system notices. It has a layer of handlers for the open first-level channel and one for
 * the open sub-channel; both are still empty.
 */
export class TimHandleServices extends Service {
  registerTimServices(): void {}
  clearRegister(): void {}
  registerTimServices2(): void {}
  clearRegister2(): void {}
}
