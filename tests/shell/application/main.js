// The smallest application there is: the tests do the rest from outside.
const { app, protocol } = require('electron')

protocol.registerSchemesAsPrivileged([{ scheme: 'test-pages', privileges: { secure: true } }])
app.requestSingleInstanceLock()
app.on('window-all-closed', () => {})
app.whenReady().then(() => {
  protocol.handle('test-pages', (request) => {
    const { pathname } = new URL(request.url)
    return new Response(`<title>${pathname}</title><body>${pathname}</body>`, {
      headers: { 'Content-Type': 'text/html' },
    })
  })
})
