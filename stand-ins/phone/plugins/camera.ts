/*
 * Draws a picture instead of taking one. The page's `navigator.camera` forwards to the service,
 * which asks the user, paints a canvas and returns it as JPEG data.
 */
import type { CameraOptions } from '@plugins/phone-plugins';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'Camera';
const PHOTO_LIBRARY = 0;
const SIZE = 480;

export function installCamera({ window, exec }: PluginPage): void {
  const camera = {
    getPicture: (succeed: (picture: string) => void, fail: (reason: string) => void, options?: CameraOptions) =>
      exec(succeed, fail, SERVICE, 'getPicture', [options]),
  };
  Object.defineProperty(window.navigator, 'camera', { value: camera, configurable: true });
}

/** Returns a different picture for each source, so that testers can distinguish them. */
function takePicture(source: string, quality: number): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: SIZE, height: SIZE });
  const context = canvas.getContext('2d')!;
  context.fillStyle = source === 'library' ? '#0176b2' : '#509e2f';
  context.fillRect(0, 0, SIZE, SIZE);
  context.fillStyle = '#ffffff';
  context.beginPath();
  // The head is a circle of radius 81.6 around (240, 192); the shoulders are the upper half of a
  // circle of radius 168 around the middle of the bottom edge.
  context.arc(SIZE / 2, SIZE * 0.4, SIZE * 0.17, 0, 2 * Math.PI);
  // Starts at the left end of the shoulders, x = 240 - 168 = 72. Without this move, a line would
  // join them to the head.
  context.moveTo(SIZE * 0.15, SIZE);
  context.arc(SIZE / 2, SIZE, SIZE * 0.35, Math.PI, 2 * Math.PI);
  context.fill();
  // The canvas takes a quality from 0 to 1, so 50 becomes 0.5. Everything up to the comma is cut
  // off, which leaves the bare base64 text.
  return canvas.toDataURL('image/jpeg', quality / 100).replace(/^data:[^,]*,/, '');
}

export const camera: PluginService = {
  async getPicture([options], { phone }) {
    const { sourceType, quality = 50 } = (options ?? {}) as CameraOptions;
    const isLibrary = sourceType === PHOTO_LIBRARY;
    const choice = await phone.screen.ask({
      title: isLibrary ? 'Photos' : 'Camera',
      message: isLibrary ? 'Use the picture of this phone?' : 'Take a picture?',
      buttons: { take: isLibrary ? 'Use it' : 'Take it', cancel: 'Cancel' },
    });
    // Every answer but "take" ends here, so the page's fail callback runs.
    if (choice !== 'take') throw new PluginFailure('No Image Selected');
    return takePicture(isLibrary ? 'library' : 'camera', quality);
  },
};
