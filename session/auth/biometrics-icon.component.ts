/*
 * Shows an icon that fits the biometric check the phone offers, or nothing if there is none. The
 * type comes from `BiometricsService` as a signal, so the icon follows when the service finds
 * another type. The inputs choose only size and colour, through tables with a fallback for unknown
 * names.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvIcon } from '@bindings/generated/elements';
import { LoggerService } from '@frame/contracts';
import { tap } from 'rxjs';
import { BiometricTypes, BiometricsService } from './biometrics.service';

/**
 * These classes go on the host element, while the values of `ICON_COLORS` go to the icon itself.
 */
const COLOR_CLASSES: Partial<Record<string, string>> = {
  primary: 'color-primary',
  secondary: 'color-secondary',
  white: 'white',
};
const ICON_COLORS: Partial<Record<string, string>> = { primary: 'brand', secondary: 'action', white: 'white' };
/**
 * `NONE` has no entry, and this is what hides the icon.
 */
const ICONS: Partial<Record<BiometricTypes, string>> = {
  [BiometricTypes.MOCK]: 'fingerprint',
  [BiometricTypes.TOUCH_ID]: 'fingerprint',
  [BiometricTypes.ANDROID_FINGERPRINT]: 'fingerprint',
  [BiometricTypes.FACE_ID]: 'face-id',
};

/** The icon for the phone's fingerprint or face check. */
@Component({
  selector: 'pla-biometrics-icon',
  imports: [ZuvIcon],
  template: `
    @if (icon(); as icon) {
      <zuv-icon [name]="icon" [customSize]="rem()" [color]="iconColor()" />
    }
  `,
  styles: ':host { display: inline-flex; }',
  host: { '[class]': 'determineClass()' },
})
export class BiometricsIconComponent {
  private readonly logger = inject(LoggerService);

  /** "l", "xs", or anything else for the medium size. */
  readonly size = input<string>();
  /** "primary", "secondary" or "white". Otherwise, the colour of the surrounding text. */
  readonly color = input<string>();

  private readonly type = toSignal(
    inject(BiometricsService)
      .getBiometricType()
      .pipe(
        tap(type => {
          if (!ICONS[type]) this.logger.info('Unable to determine biometric icon.');
        }),
      ),
  );
  /**
   * Until the first type arrives the signal is undefined. That counts as `NONE`, so nothing is
   * drawn yet.
   */
  protected readonly icon = computed(() => ICONS[this.type() ?? BiometricTypes.NONE]);
  protected readonly iconColor = computed(() => ICON_COLORS[this.color() ?? ''] ?? 'currentColor');
  /**
   * Size "l" becomes 'large' and gives 4.5, while no size becomes 'small' and gives 2.
   */
  protected readonly rem = computed(() => ({ large: 4.5, small: 2, xs: 1.5 })[this.sizeClass()]);

  determineClass(): string[] {
    // Drops the colour class if there is none: "xs" with "primary" gives ['xs', 'color-primary'],
    // "xs" alone gives ['xs'].
    return [this.sizeClass(), COLOR_CLASSES[this.color() ?? '']].filter(name => name !== undefined);
  }

  private sizeClass(): 'large' | 'small' | 'xs' {
    if (this.size() === 'l') return 'large';
    return this.size() === 'xs' ? 'xs' : 'small';
  }
}
