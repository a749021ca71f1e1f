import { Injectable, inject } from '@angular/core';
import { distinctUntilChanged, map } from 'rxjs';
import { Breakpoints, ResponsiveService } from './responsive.service';

@Injectable({ providedIn: 'root' })
export class MenuService {
  /** Whether the window is so wide that the menu stays open beside the page. */
  readonly isPersistentMenu = inject(ResponsiveService).breakpoint.pipe(
    map(breakpoint => !!breakpoint && Breakpoints[breakpoint] > Breakpoints.XXL),
    distinctUntilChanged(),
  );
}
