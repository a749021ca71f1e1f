import { Component, ElementRef, EventEmitter, Output, inject, input, viewChild } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { ToastService } from '../overlays/toast.service';

const MEGABYTE = 1024 * 1024;
const MAX_MEGABYTES = 10;

function isAccepted({ name, type }: File, accept: string): boolean {
  const kinds = accept
    .toLowerCase()
    .split(',')
    .map(kind => kind.trim());
  return kinds.some(kind => {
    if (kind.startsWith('.')) return name.toLowerCase().endsWith(kind);
    return kind.endsWith('/*') ? type.startsWith(kind.slice(0, -1)) : !kind || type === kind;
  });
}

/** Opens the device's file chooser. It renders nothing visible: call `open` when the user taps a button. */
@Component({
  selector: 'pla-file-select, pell-file-select',
  template: '<input #chooser type="file" hidden [accept]="accept()" (change)="take(chooser)" />',
})
export class FileSelectComponent {
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  /** Like `accept` of a native input: "image/*,.pdf". */
  readonly accept = input('');
  /** Emits every selected file, without checks. */
  @Output() readonly fileSelected = new EventEmitter<File>();
  /** Emits a file if its type and size are accepted. Otherwise the user sees an error. */
  @Output() readonly validFileSelected = new EventEmitter<File>();

  open(): void {
    this.chooser().nativeElement.click();
  }

  protected take(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // Lets the user select the same file again.
    chooser.value = '';
    if (!file) return;
    this.fileSelected.emit(file);
    if (!this.validFileSelected.observed) return;
    const fault = this.faultOf(file);
    if (!fault) return this.validFileSelected.emit(file);
    this.toasts.showToast({
      message: this.translation.instant(fault, { limit: MAX_MEGABYTES }),
      type: ToastType.Danger,
    });
  }

  private faultOf(file: File): string | null {
    if (!isAccepted(file, this.accept())) return 'mobile.form.file.wrongKind';
    if (!file.size) return 'mobile.form.file.empty';
    return file.size > MAX_MEGABYTES * MEGABYTE ? 'mobile.form.file.tooLarge' : null;
  }
}
