import { Component, Injector, ViewEncapsulation, inject, input, signal, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvIcon } from '@bindings/generated/elements';
import { NavHistoryBack, runningInLumeno } from '@frame/contracts';
import { TranslatePipe } from '@frame/language';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngrx/store';
import { PersonAvatarComponent } from '../person-avatar/person-avatar.component';
import { MenuService } from '../responsive/menu.service';
import type { AppBarActions } from './app-bar-action';
import { BackToShellDirective, isTabOpen } from './back-to-shell.directive';
import { BarActionsComponent } from './bar-actions.component';
import { headerEmployee } from './header-employee';

/** The top of a page: the way back or, on a main page, to the menu; its title; its actions. */
@Component({
  selector: 'pla-app-bar',
  imports: [
    BackToShellDirective,
    BarActionsComponent,
    IonBackButton,
    IonButtons,
    IonTitle,
    IonToolbar,
    PersonAvatarComponent,
    TranslatePipe,
    ZuvIcon,
  ],
  templateUrl: './app-bar.component.html',
  styleUrl: './app-bar.component.css',
  // It also lays out the titles that pages place in it.
  encapsulation: ViewEncapsulation.None,
  host: {
    '[class.ion-color-primary]': 'color() === "primary"',
    '[class.dark-bar]': 'employee.isTerminated()',
    '[class.tov-classic]': '!runningInLumeno',
  },
})
export class AppBarComponent implements OnInit {
  private readonly injector = inject(Injector);
  private readonly outlet = inject(IonRouterOutlet, { optional: true });
  protected readonly runningInLumeno = inject(runningInLumeno);
  protected readonly menu = inject(MenuService);
  protected readonly canOpenMenu = toSignal(this.menu.canOpen);

  /** Or place an `ion-title` in the bar. */
  readonly pageTitle = input<string | null>();
  /** Where the way back leads when no page lies below this one. Main pages have none. */
  readonly defaultHref = input<string | null>();
  readonly actions = input<AppBarActions>();
  /** Whose page it is: the bar shows their picture and name. */
  readonly employeeId = input<string | null>();
  readonly color = input('primary');

  protected readonly employee = headerEmployee(this.employeeId);
  protected readonly hasPageBelow = signal(false);

  ngOnInit(): void {
    this.hasPageBelow.set(!!this.outlet?.canGoBack() && !isTabOpen(this.injector));
  }

  protected historyBack(): void {
    this.injector.get(Store).dispatch(NavHistoryBack());
  }
}
