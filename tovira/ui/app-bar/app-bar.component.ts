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
import { BackButtonDirective, isTabOpen } from './back-button.directive';
import { BarActionsComponent } from './bar-actions.component';
import { headerEmployee } from './header-employee';
import type { Subtitle } from './title-line';

/** The top of a page: a back button or, on main pages, a menu button; the title; the actions. */
@Component({
  selector: 'pla-app-bar',
  imports: [
    BackButtonDirective,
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
  // The styles also apply to titles that pages project into the bar.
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

  /** Alternatively, put an `ion-title` into the bar. */
  readonly pageTitle = input<string | null>();
  /** Where the back button goes if there is no previous page. Not set on main pages, which have no back button. */
  readonly defaultHref = input<string | null>();
  readonly actions = input<AppBarActions>();
  /** The employee whose picture and name the bar shows. */
  readonly employeeId = input<string | null>();
  /** Follows the employee's name, after a comma. Without an `employeeId`, it may be the name of a person, or the day. */
  readonly subtitle = input<Subtitle>();
  readonly color = input('primary');

  protected readonly employee = headerEmployee(this.employeeId, this.subtitle);
  protected readonly hasPageBelow = signal(false);

  ngOnInit(): void {
    this.hasPageBelow.set(!!this.outlet?.canGoBack() && !isTabOpen(this.injector));
  }

  protected historyBack(): void {
    this.injector.get(Store).dispatch(NavHistoryBack());
  }
}
