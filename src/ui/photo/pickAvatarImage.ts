import { i18n } from '../../i18n/index.ts'

/** Shown at 100 px at most, and large in a viewer. */
const SIDE = 1024
const QUALITY = 0.78

export async function pickAvatarImage(): Promise<{ uri: string; size: number } | undefined> {
  const photo = await pickSquarePhoto()
  return photo && { uri: URL.createObjectURL(photo), size: photo.size }
}

/** Asks for a picture and cuts out its middle square. Undefined when the person thought better of it. */
export async function pickSquarePhoto(): Promise<Blob | undefined> {
  const file = await chooseFile()
  if (!file) return undefined
  const picture = await createImageBitmap(file).catch(() => {
    throw new Error(i18n.t('photos.readFailed'))
  })
  const cut = Math.min(picture.width, picture.height)
  const side = Math.min(cut, SIDE)
  const canvas = new OffscreenCanvas(side, side)
  const left = (picture.width - cut) / 2
  const top = (picture.height - cut) / 2
  const drawing = canvas.getContext('2d')!
  drawing.fillStyle = 'white' // what shines through would be black in a JPEG
  drawing.fillRect(0, 0, side, side)
  drawing.drawImage(picture, left, top, cut, cut, 0, 0, side, side)
  picture.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality: QUALITY })
}

function chooseFile(): Promise<File | undefined> {
  return new Promise((resolve) => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.addEventListener('change', () => resolve(input.files?.[0]))
    input.addEventListener('cancel', () => resolve(undefined))
    input.click()
  })
}
