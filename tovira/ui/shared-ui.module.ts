/*
 * Bundles the standalone components, directives and pipes of the kit into Angular modules, so that
 * a page needs a single import instead of dozens. The modules build on each other: the pipes have
 * their own module, SharedUiModule adds the page parts and exports the pipes again, and
 * PlaSharedModule adds the basics on top. Importing them in this plain form registers no providers
 * from here. Those come only with forRoot, which also takes the app's sources of employee data, or
 * with forChild, which adds a single provider.
 */
import { AsyncPipe } from '@angular/common';
import { NgModule, type ModuleWithProviders, type Provider } from '@angular/core';
import { ZuvButton, ZuvIcon, ZuvListItem } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { ToastEffects } from '@frame/ui/toast.effects';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { provideEffects } from '@ngrx/effects';
import { AppBarComponent } from './app-bar/app-bar.component';
import { CompanySelectorComponent } from './app-bar/company-selector.component';
import { NavHeaderComponent } from './app-bar/nav-header.component';
import { BannerComponent } from './banner/banner.component';
import { WarningComponent } from './banner/warning.component';
import { DeepAttrDirective } from './directives/deep-attr.directive';
import { HasAnyFlagsDirective, RequiredFlagsDirective } from './directives/flags.directive';
import { CalendarDayComponent } from './display/calendar-day.component';
import { ClockComponent } from './display/clock.component';
import { DateRangeToolbarComponent } from './display/date-range-toolbar.component';
import { DetailComponent } from './display/detail.component';
import { ErrorStateComponent } from './display/error-states';
import { FigureComponent } from './display/figure.component';
import { IconPhotoComponent } from './display/icon-photo.component';
import { PendingItemsComponent } from './display/pending-items.component';
import { ProgressBarComponent } from './display/progress-bar.component';
import { SkeletonLineComponent, SkeletonTextDirective } from './display/skeleton-line.component';
import { StatusComponent } from './display/status.component';
import { FilterBarComponent } from './filter-bar/filter-bar.component';
import { PlaCurrencyPipe } from './formats/currency.pipe';
import { DateRangePipe, PlaDatePipe } from './formats/date.pipe';
import { LabelledPipe } from './formats/labelled.pipe';
import { PlaNumberPipe } from './formats/number.pipe';
import { SanitizeStylePipe } from './formats/sanitize-style.pipe';
import {
  DefaultPipe,
  EmailLabelPipe,
  ListFormatterPipe,
  OpportunityLocationPipe,
  PayTypeLabelPipe,
  StringMaskPipe,
  TitleCasePipe,
} from './formats/text.pipes';
import { PlaDateTimePipe, PlaDurationPipe, PlaTimePipe, PlaTimeRangePipe } from './formats/time.pipes';
import { IconLabelDirective } from './forms/icon-label.directive';
import { HighlightPipe } from './highlight/highlight.pipe';
import { ContentAreaComponent } from './layout/content-area.component';
import { DisplayHeaderComponent, HubSecondaryComponent } from './layout/hub-areas.component';
import { HubComponent, HubLegacyComponent } from './layout/hub.component';
import { SectionComponent, SectionHeadingComponent } from './layout/section.component';
import { SplitViewComponent } from './layout/split-view.component';
import { InStepsDirective } from './list/draw-in-steps';
import { InfiniteListComponent } from './list/infinite-list.component';
import { ListItemActionComponent } from './list/list-item-action.component';
import { ListPlaceholderComponent } from './list/list-placeholder.component';
import { ListSpinnerComponent } from './list/list-spinner.component';
import { ListComponent } from './list/list.component';
import { LocalizedStringDirective } from './localized-string/localized-string.directive';
import { LocalizedStringPipe } from './localized-string/localized-string.pipe';
import { FilterPipe } from './option-selector/filter.pipe';
import { OptionSelectorService } from './option-selector/option-selector.service';
import { OptionSelectorToken } from './option-selector/selector-configuration';
import { YearSelectorComponent } from './option-selector/year-selector.component';
import { InitialsPipe } from './person-avatar/initials.pipe';
import { PersonAvatarComponent } from './person-avatar/person-avatar.component';
import { AvatarGroupComponent } from './person-avatar/avatar-group.component';
import { BodyExpansionDirective, IndicatorRotateDirective } from './expansion/expansion.directive';
import { CaretPopoverComponent } from './overlays/caret-popover.component';
import { ChipBarComponent } from './chip-bar/chip-bar.component';
import { ExpansionPanelComponent, ListItemExpansionPanelComponent } from './expansion/expansion-panel.component';
import { ReadMoreComponent } from './expansion/read-more.component';
import { SearchBarComponent } from './search/search-bar.component';
import { TabComponent, TabsComponent } from './tabs/tabs.component';
import { TruncateLinesDirective } from './truncate/truncate-lines.directive';
import { Wr2ContentAreaComponent } from './page-shell/wr2-content-area.component';
import { Wr2PageComponent } from './page-shell/wr2-page.component';

/**
 * Doesn't include `SanitizeHtmlPipe`: few screens show HTML, and the sanitiser is large. Those screens import it
 * themselves.
 */
const PIPES = [
  DateRangePipe,
  DefaultPipe,
  EmailLabelPipe,
  FilterPipe,
  HighlightPipe,
  InitialsPipe,
  LabelledPipe,
  ListFormatterPipe,
  LocalizedStringPipe,
  OpportunityLocationPipe,
  PayTypeLabelPipe,
  PlaCurrencyPipe,
  PlaDatePipe,
  PlaDateTimePipe,
  PlaDurationPipe,
  PlaNumberPipe,
  PlaTimePipe,
  PlaTimeRangePipe,
  SanitizeStylePipe,
  StringMaskPipe,
  TitleCasePipe,
];

/**
 * SharedUiModule both imports and exports this list, so a new part has to be added only here to
 * reach the pages. Angular accepts an entry only if it is standalone, and the order has no effect.
 * SearchModalComponent isn't in the list because no template uses it by its tag:
 * SearchModalService loads it with a dynamic import when a search is opened.
 */
const PAGE_PARTS = [
  AppBarComponent,
  AvatarGroupComponent,
  BannerComponent,
  BodyExpansionDirective,
  CalendarDayComponent,
  CaretPopoverComponent,
  ChipBarComponent,
  ClockComponent,
  CompanySelectorComponent,
  ContentAreaComponent,
  DateRangeToolbarComponent,
  DeepAttrDirective,
  DetailComponent,
  DisplayHeaderComponent,
  ErrorStateComponent,
  ExpansionPanelComponent,
  FigureComponent,
  FilterBarComponent,
  HasAnyFlagsDirective,
  HubComponent,
  HubLegacyComponent,
  HubSecondaryComponent,
  IconLabelDirective,
  IconPhotoComponent,
  IndicatorRotateDirective,
  InStepsDirective,
  InfiniteListComponent,
  ListComponent,
  ListItemActionComponent,
  ListItemExpansionPanelComponent,
  ListPlaceholderComponent,
  ListSpinnerComponent,
  LocalizedStringDirective,
  NavHeaderComponent,
  PendingItemsComponent,
  PersonAvatarComponent,
  ProgressBarComponent,
  ReadMoreComponent,
  RequiredFlagsDirective,
  SearchBarComponent,
  SectionComponent,
  SectionHeadingComponent,
  SkeletonLineComponent,
  SkeletonTextDirective,
  SplitViewComponent,
  StatusComponent,
  TabComponent,
  TabsComponent,
  TruncateLinesDirective,
  WarningComponent,
  Wr2ContentAreaComponent,
  Wr2PageComponent,
  YearSelectorComponent,
];

/** What nearly every page needs in addition to the kit. */
const BASICS = [AsyncPipe, IonContent, IonHeader, IonTitle, TranslatePipe, ZuvButton, ZuvIcon, ZuvListItem];

/**
 * The list appears twice because the two settings do different things: a module has to import a
 * standalone pipe before it may export it, and only the export makes it usable in the templates of
 * those who import the module. SharedUiModule merely exports this module again, which Angular
 * allows without an import. A template that needs nothing but pipes can do with this module alone.
 */
@NgModule({ imports: PIPES, exports: PIPES })
export class PlaPipesModule {}

/** Providers for data that only the app has. By default, the kit has no employee data. */
export interface SharedUiConfig {
  /** Provides `MyselfProvider`. */
  myselfService?: Provider;
  /** Provides `EmployeePhotoProvider`. */
  employeeDataServiceProvider?: Provider;
}

/** The kit with the data that an app provides for it. @public */
@NgModule({ imports: PAGE_PARTS, exports: [PAGE_PARTS, PlaPipesModule] })
export class SharedUiModule {
  /**
   * Meant for the app's root injector, since it registers the effects there. Both config entries
   * are passed on unchanged, so each must name its token itself, such as { provide:
   * MyselfProvider, useClass: AppMyself }. If one is left out, the abstract class's own root
   * factory creates the default provider when something first injects it. That default logs a
   * warning and emits nothing, so avatars, for example, show initials instead of loaded pictures.
   */
  static forRoot(config: SharedUiConfig = {}): ModuleWithProviders<SharedUiModule> {
    // With useExisting, the token is an alias: whoever injects it gets the same instance as with
    // OptionSelectorService, whereas useClass would create a second one. An omitted config entry
    // becomes an empty array, which Angular flattens away; undefined in its place would be an
    // invalid provider.
    return {
      ngModule: SharedUiModule,
      providers: [
        provideEffects(ToastEffects),
        { provide: OptionSelectorToken, useExisting: OptionSelectorService },
        config.myselfService ?? [],
        config.employeeDataServiceProvider ?? [],
      ],
    };
  }

  /** The module with a further provider. @public */
  static forChild(provider: Provider): ModuleWithProviders<SharedUiModule> {
    // Registers only the given provider, without the effects and the selector token, which have to
    // come from forRoot. In a lazily loaded module, the provider applies to that module's own
    // injector and those below it, where it takes precedence over one for the same token from the
    // root. Several providers can be passed as one array, because Angular's Provider type includes
    // arrays.
    return { ngModule: SharedUiModule, providers: [provider] };
  }
}

/** The only module that most pages need to import. */
@NgModule({ imports: BASICS, exports: [BASICS, SharedUiModule] })
export class PlaSharedModule {}

/** Another name of the module. @public */
export { PlaSharedModule as PlaComponentsModule };
