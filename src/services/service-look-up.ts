type ServiceClass<Instance> = new () => Instance

const instances = new Map<ServiceClass<unknown>, unknown>()
const beingBuilt = new Set<ServiceClass<unknown>>()

/** The one instance of a service, built when it is first asked for and kept as long as the page. */
export function getSingleInstance<Instance>(service: ServiceClass<Instance>): Instance {
  if (!instances.has(service)) instances.set(service, build(service))
  return instances.get(service) as Instance
}

/** The look-up as components use it. */
export const useService = <Instance>(service: ServiceClass<Instance>): Instance =>
  getSingleInstance(service)

function build<Instance>(service: ServiceClass<Instance>): Instance {
  if (beingBuilt.has(service)) {
    const circle = [...beingBuilt, service].map(({ name }) => name).join(' → ')
    throw new Error(`Services look each other up while being built: ${circle}`)
  }
  beingBuilt.add(service)
  try {
    return new service()
  } finally {
    beingBuilt.delete(service)
  }
}
