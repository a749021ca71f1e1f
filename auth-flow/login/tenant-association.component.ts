/*
 * Takes a company from typing, a QR code, a known address or the store, and starts its lookup. All
 * submissions go through submit, which refuses short entries and sends the rest either to the
 * store as an access code or, for web addresses inside the shell, to lookUpAddress. That method
 * checks the address with a request and then leaves for the company's own page. Failures of this
 * path are dispatched to the store and come back through selectFailure as the message under the
 * field.
 */
import { ChangeDetectionStrategy, Component, effect, inject, linkedSignal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { LoggerService, TenantActions, TenantLookupErrorType, pageWindow, runningInLumeno } from '@frame/contracts';
import { WorkforcePath } from '@frame/contracts/workforce-api';
import { TranslatePipe, TranslationService } from '@frame/language';
import { ModalController } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { tenantFeature } from '@session/tenant/tenant.slice';
import { INVALID_URL, UrlUtilService } from '@session/tenant/url-util.service';
import type { ShellHttpResponse } from '@shell/common/types';
import { b64DecodeText } from '@shell/common/utilities';
import { combineLatest, debounceTime, map } from 'rxjs';
import { ZuvButtonAriaDirective } from '../ui/button-aria.directive';
import { AccessCodeFieldComponent } from './access-code-field.component';
import { QrcodeScannerService, type ScannedCode } from './qrcode-scanner.service';

/**
 * Holds for every submission, scanned ones included: four characters are refused, five are looked
 * up.
 */
const MIN_LENGTH_ACCESS_CODE = 5;
/**
 * Limits scans only; typed entries may be longer.
 */
const MAX_LENGTH_SCANNED_TEXT = 50;

/** Lets users enter their company: by its access code and, inside the shell, also by its web address or a QR code. */
@Component({
  selector: 'pla-tenant-association',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AccessCodeFieldComponent, TranslatePipe, ZuvButton, ZuvButtonAriaDirective, ZuvIcon],
  templateUrl: './tenant-association.component.html',
  styleUrl: './tenant-association.component.css',
})
export class TenantAssociationComponent {
  private readonly store = inject(Store);
  private readonly urlUtil = inject(UrlUtilService);
  private readonly qrcodeScanner = inject(QrcodeScannerService);
  private readonly modalController = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly page = inject(pageWindow);
  protected readonly runningInLumeno = inject(runningInLumeno);

  private readonly knownAddress = this.store.selectSignal(tenantFeature.selectKnownAddress);
  /**
   * Can be edited freely, but a new known address replaces what is in the field.
   */
  protected readonly companyAccessCode = linkedSignal(() => this.knownAddress() ?? '');

  /**
   * Inside the shell web addresses are accepted too, so the message has to mention them.
   */
  private readonly enterValidCodeMessage = this.runningInLumeno
    ? 'mobile.accessCodeEntry.enterValidCodeUrl'
    : 'mobile.accessCodeEntry.enterValidCode';
  private readonly timeOutMessage = this.runningInLumeno
    ? 'mobile.accessCodeEntry.tmsLumenoTimeout'
    : 'mobile.accessCodeEntry.tmsTimeout';

  private readonly errorCompanyAccessCode = this.store.selectSignal(tenantFeature.selectFailure);
  private readonly defaultCompanyAccessCode = this.store.selectSignal(tenantFeature.selectCompanyAccessCode);
  private readonly isCheckingUrl = this.store.selectSignal(tenantFeature.selectIsCheckingUrl);

  /** Translation key of the error under the field, which stays until the next try. */
  protected readonly errorMessageString = linkedSignal(() => {
    // A changed failure in the store replaces the value that submit has set locally, and a cleared
    // failure removes the message.
    const failure = this.errorCompanyAccessCode();
    if (!failure) return null;
    // OTHER stands for a lookup without a usable answer; the remaining types blame the entry.
    return failure.errorType === TenantLookupErrorType.OTHER ? this.timeOutMessage : this.enterValidCodeMessage;
  });

  /**
   * A state must last 30 ms before it counts, so the short gap between one flag going down and the
   * other going up doesn't make the button flicker.
   */
  protected readonly isLoading = toSignal(
    combineLatest([
      this.store.select(tenantFeature.selectIsLookingUp),
      this.store.select(tenantFeature.selectIsCheckingUrl),
    ]).pipe(
      map(flags => flags.includes(true)),
      debounceTime(30),
    ),
    { initialValue: false },
  );

  private canShowExplanationModal = true;

  constructor() {
    // Submits the store's access code, but only into an empty field, so typed text is kept. The
    // field is read untracked; otherwise a user who empties it would get the code back at once.
    effect(() => {
      const accessCode = this.defaultCompanyAccessCode();
      if (accessCode && !untracked(this.companyAccessCode)) {
        // Untracked because submit reads further signals, which would make this effect run again
        // when they change.
        untracked(() => this.updateCompanyAccessCode(accessCode));
      }
    });
  }

  async showExplanationModal(): Promise<void> {
    if (!this.canShowExplanationModal) return;
    // Set before the first await, so a second tap in the meantime returns early.
    this.canShowExplanationModal = false;
    try {
      const explanations = await import('../welcome/access-code-explanations');
      const [component, title] = this.runningInLumeno
        ? [explanations.CompanyAccessCodeOrUrlExplanationComponent, 'mobile.faq.companyAccessCodeOrUrlLabel']
        : [explanations.CompanyAccessCodeExplanationComponent, 'pellora.CompanyAccessCodeLabel'];
      const htmlAttributes = { 'aria-label': this.translation.instant(title) };
      const modal = await this.modalController.create({ component, htmlAttributes });
      await modal.present();
    } finally {
      // Also runs if loading or opening fails, so that the user can try again. On success the
      // guard opens when the modal is shown, not when it is closed.
      this.canShowExplanationModal = true;
    }
  }

  async qrCodeScan(): Promise<void> {
    try {
      // The await inside the try brings a rejected scan to the catch below.
      this.qrScanSuccess(await this.qrcodeScanner.scan());
    } catch (error) {
      this.qrScanError(error);
    }
  }

  /**
   * Has three outcomes: a missing or overlong result is logged, an empty text changes nothing, and
   * the rest is filled in and submitted. With 51 characters a scan is logged, with 50 it is looked
   * up.
   */
  qrScanSuccess(result: ScannedCode | undefined): void {
    if (!result || result.text.length > MAX_LENGTH_SCANNED_TEXT) this.logger.error('QR Code Error.');
    // Without a text, the user has cancelled: what they have typed stays.
    else if (result.text) this.updateCompanyAccessCode(result.text);
  }

  qrScanError(failure: unknown): void {
    // The scanner service can reject with a plain string, which has no message property.
    this.logger.error(`QRCode Scan Error: ${failure instanceof Error ? failure.message : String(failure)}`);
  }

  /**
   * The field is set first, because submit reads the entry from it.
   */
  updateCompanyAccessCode(text: string): void {
    this.companyAccessCode.set(text);
    this.submit();
  }

  protected submit(): void {
    const companyAccessCode = this.companyAccessCode();
    if (companyAccessCode.length < MIN_LENGTH_ACCESS_CODE) {
      this.errorMessageString.set(this.enterValidCodeMessage);
      return;
    }
    // Removes the old message while the new lookup runs.
    this.errorMessageString.set(null);
    // Outside the shell a web address is sent as if it were an access code.
    if (this.runningInLumeno && companyAccessCode.startsWith('http')) this.lookUpAddress(companyAccessCode);
    else this.store.dispatch(TenantActions.LoadTenant({ companyAccessCode }));
  }

  private lookUpAddress(entry: string): void {
    // One check at a time: an entry made during a running check is dropped.
    if (this.isCheckingUrl()) return;
    const vanityUrl = this.urlUtil.trimTrailingBackSlash(entry);
    this.store.dispatch(TenantActions.CompanyUrlEntered({ vanityUrl }));
    // The shell's answer wraps the real response as Base64 text with JSON inside, and only its
    // responseCode matters here. If decoding or parsing throws, the error handler below receives
    // it and reports OTHER.
    this.urlUtil
      .isValidZuvUrl(entry)
      .pipe(map(({ data }) => (JSON.parse(b64DecodeText(data ?? '')) as ShellHttpResponse).responseCode))
      .subscribe({
        next: responseCode => {
          // A redirect such as 302 is not accepted, only a plain 200.
          if (responseCode === 200) this.navigateToVelquist(entry);
          else this.handleError(entry, TenantLookupErrorType.OTHER);
        },
        // A refused address arrives as the constant INVALID_URL and is told apart by identity, so
        // the user is asked to correct the entry instead of waiting for a server.
        error: (error: unknown) =>
          this.handleError(
            entry,
            error === INVALID_URL ? TenantLookupErrorType.INVALID_URL : TenantLookupErrorType.OTHER,
          ),
      });
  }

  /** Opens the workforce product's own page, where the user signs on. */
  navigateToVelquist(companyAddress: string): void {
    // The address is parsed here again, as the method is public and can be called without the
    // check. Without a result the user stays on this page and gets the message for an invalid
    // address.
    const address = this.urlUtil.parseCompanyAddress(companyAddress.trim());
    if (!address) {
      this.handleError(companyAddress, TenantLookupErrorType.INVALID_URL);
      return;
    }
    // Comes before the assignment below, which leaves this page.
    this.store.dispatch(TenantActions.SetVelquistTenant({ velquistTenant: { vanityUrl: companyAddress } }));
    address.pathname = this.urlUtil.trimTrailingBackSlash(address.pathname) + WorkforcePath.signOnDone;
    this.page.location.assign(address.href);
  }

  /**
   * Reports through the store instead of setting the message directly, so that failures of both
   * kinds of lookup are shown in the same way.
   */
  handleError(companyAccessCode: string, errorType: TenantLookupErrorType): void {
    this.store.dispatch(TenantActions.LoadTenantFail({ companyAccessCode, errorType }));
  }
}
