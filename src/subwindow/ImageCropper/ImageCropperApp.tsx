import { Route, Routes } from 'react-router'
import { DialogLayout } from '../DialogLayout'
import { ImageCropper } from './ImageCropper'

export default function ImageCropperApp() {
  return (
    <Routes>
      <Route path="/" element={<DialogLayout />}>
        <Route index element={<ImageCropper />} />
      </Route>
    </Routes>
  )
}
