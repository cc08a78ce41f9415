const { contextBridge, ipcRenderer } = require('electron')

class Shape {
  sides = 4
  area() {
    return 16
  }
}

contextBridge.exposeInMainWorld('shell', {
  invoke: (...values) => ipcRenderer.invoke(...values),
  send: (...values) => ipcRenderer.send(...values),
  on: (channel, listener) =>
    ipcRenderer.on(channel, (_event, ...values) => listener(...values)) && true,
  shape: new Shape(),
  same: (value) => value,
  fail: () => {
    throw new Error('told as it is')
  },
})
