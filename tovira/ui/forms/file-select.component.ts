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

/** The device's file chooser. It shows nothing: call `open` at a tap. */
@Component({
  selector: 'pla-file-select, pell-file-select',
  template: '<input #chooser type="file" hidden [accept]="accept()" (change)="take(chooser)" />',
})
export class FileSelectComponent {
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  /** As of a native input: "image/*,.pdf". */
  readonly accept = input('');
  /** Any file, unchecked. */
  @Output() readonly fileSelected = new EventEmitter<File>();
  /** A file of an accepted kind and size. Of any other the user is told. */
  @Output() readonly validFileSelected = new EventEmitter<File>();

  open(): void {
    this.chooser().nativeElement.click();
  }

  protected take(chooser: HTMLInputElement): void {
    const file = chooser.files?.[0];
    // The same file may be chosen again.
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
