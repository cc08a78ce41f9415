import type {} from '#bridge/globals'
