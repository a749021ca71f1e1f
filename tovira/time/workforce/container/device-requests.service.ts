/*
 * Answers requests for wifi facts, biometrics, scans, location and file hand-over with the phone's
 * plug-ins and the app's own services. Most methods take a reply callback and pass their result to
 * it as plain values, while handOver returns a promise. The service keeps no state between calls.
 * A refusal is sent as values such as false or null, so the asking page still gets an answer.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService, pageWindow } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { FileSaverService } from '@frame/storage';
import type { PhoneWindow } from '@plugins/phone-plugins';
import { BiometricsService } from '@session/auth/biometrics.service';
import { firstValueFrom } from 'rxjs';
import { GeolocationService } from '../../geolocation/geolocation.service';
import type { BiometricsReply, CoordinatesReply, ScanReply, WifiReply } from '../frame/pzr-iframe-messaging.service';
import type { PzrFileExport } from '../workforce-frame-api';

type Reply<Fields extends unknown[]> = (...fields: Fields) => void;

/** Handles what the workforce product's pages ask of the phone. In a browser, all plug-ins are missing. */
@Injectable({ providedIn: 'root' })
export class DeviceRequestsService {
  private readonly page = inject<Window & PhoneWindow>(pageWindow);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly biometrics = inject(BiometricsService);
  private readonly geolocation = inject(GeolocationService);
  private readonly files = inject(FileSaverService);

  async provideWifiInformation(reply: Reply<WifiReply>): Promise<void> {
    try {
      const wifi = this.page.WifiWizard2;
      if (!wifi) throw new Error('The wifi plug-in is missing.');
      // One rejected call rejects all three, and the catch below then leads to the refusal at the
      // end.
      const facts = await Promise.all([wifi.isWifiEnabled(), wifi.getConnectedSSID(), wifi.getConnectedBSSID()]);
      // With wifi off, the network's names are held back: control falls through to the same
      // refusal as after an error.
      if (facts[0]) return reply(...facts);
    } catch (error) {
      this.logger.warn('PzrAppContainerPage.provideWifiInformation: Error fetching wifi information.', { error });
    }
    reply(false, null, null);
  }

  async challengeBiometrics(reply: Reply<BiometricsReply>): Promise<void> {
    // The first value says whether the phone can check at all, the second whether the user passed.
    // Without that ability, verify isn't called.
    if (!(await firstValueFrom(this.biometrics.isAvailable()))) return reply(false, false);
    const { success } = await this.biometrics.verify(this.translation.instant('velquist.localAuthPunch'));
    reply(true, success);
  }

  doScan(reply: Reply<ScanReply>): void {
    const scanner = this.page.cordova?.plugins?.barcodeScanner;
    if (!scanner) {
      this.logger.warn('PzrAppContainerPage: the barcode scanner plug-in is missing');
      return reply(null, 'Barcode scanner plugin not available');
    }
    const fail = (error: string) => {
      reply(null, error);
      this.logger.warn('PzrAppContainerPage: camera permission is not turned on');
    };
    scanner.scan(result => reply(result), fail, { prompt: this.translation.instant('velquist.doScan') });
  }

  async tellGeoAvailability(reply: Reply<[boolean]>): Promise<void> {
    const { servicesOn, permission } = await this.geolocation.readSettings();
    // A granted permission doesn't count while the location services are off.
    reply(servicesOn && permission === 'granted');
  }

  async requestLocationPermission(reply: Reply<[boolean]>): Promise<void> {
    reply(await this.geolocation.requestPermission());
  }

  /** A faked position never arrives here, because the phone's position functions refuse it. */
  async provideCoordinates(reply: Reply<CoordinatesReply>): Promise<void> {
    const position = await this.geolocation.currentPosition();
    if (!position) return reply(false, false, null, null);
    const { latitude, longitude, accuracy } = position.coords;
    reply(true, false, position.timestamp, { latitude, longitude, accuracy });
  }

  /** Opens the file on the phone, or downloads it in a browser. Returns true if another window now covers the frame. */
  async handOver({ data }: PzrFileExport): Promise<boolean> {
    // Keeps what follows the last slash or backslash, so a/b\c.pdf becomes c.pdf.
    const name = data?.fileName?.split(/[/\\]/).at(-1) ?? '';
    // The split can still leave a folder name, as x/.. leaves two dots. Empty content passes and
    // gives an empty file.
    if (['', '.', '..'].includes(name) || typeof data?.content !== 'string') throw new Error('This is no file.');
    const type = data.mimeType ?? 'application/octet-stream';
    // atob gives one character per byte, so SGk= becomes Hi and then the bytes 72 and 105. Text
    // that isn't base64 throws here, which rejects the promise.
    const blob = new Blob([Uint8Array.from(atob(data.content), byte => byte.charCodeAt(0))], { type });
    return this.files.save(name, blob);
  }
}
