import { Component, Method } from '@stencil/core';
import { createKzrLogger } from '../../utils';
import {
  type DatePickerAnchor,
  type DatePickerCallbacks,
  type DatePickerOptions,
  presentDatePicker,
} from '../present-date-picker';

/** Opens a date picker for an element that has no calendar button. It shows nothing itself. */
@Component({ tag: 'zuv-date-picker-controller', scoped: true })
export class ZuvDatePickerController {
  /** The picker always shows its own input. Resolves at once, without waiting for the picker. */
  @Method()
  async present(
    options: DatePickerOptions,
    callbacks?: DatePickerCallbacks,
    event?: DatePickerAnchor | null,
    onDateSelected: ((date: string) => void) | null = null,
    matchWidth = false,
  ): Promise<void> {
    const { onWillOpen, onDidOpen, onWillClose, onDidClose } = callbacks ?? {};
    presentDatePicker(
      { ...options, showInput: true },
      onWillOpen,
      onDidOpen,
      onWillClose,
      onDidClose,
      event,
      onDateSelected,
      matchWidth,
    ).catch(failure => createKzrLogger('date-picker-controller').warn('The picker did not open.', failure));
  }
}
