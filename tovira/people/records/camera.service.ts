import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import type { CameraOptions } from '@plugins/phone-plugins';
import { SimpleDialogService } from '@tovira/ui';

export enum PictureSourceType {
  PHOTOLIBRARY = 0,
  CAMERA = 1,
}

/** A picture (`mediaType`) as the Base64 (`destinationType`) of an upright JPEG (`encodingType`). */
export const JPEG_DATA = { destinationType: 0, encodingType: 0, mediaType: 0, correctOrientation: true };
export const FRONT_CAMERA = 1;

/** The phone's camera and photo library. A browser has neither; use the file chooser there. */
@Injectable({ providedIn: 'root' })
export class CameraService {
  private readonly page = inject<Window>(pageWindow);
  private readonly logger = inject(LoggerService);
  private readonly dialogs = inject(SimpleDialogService);
  private readonly translation = inject(TranslationService);

  get isAvailable(): boolean {
    return !!this.page.navigator.camera;
  }

  /** Null if the user cancels, or after a failure, which the user has been told about. */
  async getPicture(options: CameraOptions): Promise<File | null> {
    try {
      const picture = await new Promise<string>((resolve, reject) =>
        this.page.navigator.camera!.getPicture(resolve, reject, options),
      );
      const bytes = Uint8Array.from(atob(picture.replace(/^data:[^,]*,/, '')), letter => letter.charCodeAt(0));
      return new File([bytes], 'photo.jpg', { type: 'image/jpeg' });
    } catch (error) {
      if (/no image selected|cancel/i.test(String(error))) return null;
      this.logger.warn('CameraService: could not get a picture.', { error });
      this.dialogs.show(this.translation.instant('mobile.people.photo.cameraFailed'));
      return null;
    }
  }
}
