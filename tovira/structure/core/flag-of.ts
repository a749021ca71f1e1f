import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Observable } from 'rxjs';

/** False until the stream emits. */
export const flagOf = (flag$: Observable<boolean>): Signal<boolean> => toSignal(flag$, { initialValue: false });
