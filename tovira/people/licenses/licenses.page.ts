/*
 * Shows a person's licences from the store and, depending on width and route, the details of one
 * of them. The person's id leads to the rights, the rights to `viewedId`, and that to the store
 * entry behind `licenses`. The selection is derived from this list and in turn decides the layout
 * and the actions in the app bar. Adding and editing go through a form that is loaded on demand,
 * removal through `LicensesService`.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import type { FeatureFlagId } from '@frame/feature-flags';
import { NavigationDataService, injectPage } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { MYSELF, NavigatedToLicensesListPage } from '@tovira/core/people';
import { splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';
import { WorkflowJobCode } from '@tovira/core/workflow';
import {
  AddButtonComponent,
  FormOpener,
  PlaSharedModule,
  ResponsiveService,
  deleteAction,
  editAction,
} from '@tovira/ui';
import { EmployeeRightsService } from '../employee-rights.service';
import { follow } from '../follow';
import { hubHrefOf, injectPersonId } from '../page-route';
import { PendingRecordChangesComponent } from '../records/pending-record-changes.component';
import { leaveWhenForbidden, whenEntered } from '../records/record-page';
import { LicenseDetailsComponent, LicenseListItemComponent } from './license-views';
import type { License } from './licenses-api';
import { licenseRecords } from '../people.slice';
import { LicensesService } from './licenses.service';

/**
 * A person's licences. With a `recordId` in its route it shows that one: beside the list where there is room, else
 * alone.
 */
@Component({
  selector: 'pla-licenses-page',
  imports: [
    AddButtonComponent,
    LicenseDetailsComponent,
    LicenseListItemComponent,
    PendingRecordChangesComponent,
    PlaSharedModule,
  ],
  template: `
    <ion-header
      ><pla-app-bar
        [defaultHref]="backHref()"
        [employeeId]="id()"
        [pageTitle]="'pellora.LicenseAndCert' | translate"
        [actions]="actions()"
    /></ion-header>
    <ion-content>
      <div [class.split]="shouldSplit() && selectedItem()">
        @if (!showsOnlyDetails()) {
          <div>
            @if (licenses()?.loaded) {
              <pla-pending-record-changes [employeeId]="id()" [jobCode]="jobCode" />
            }
            <pla-infinite-list
              lines="full"
              emptyIcon="ribbon-sharp"
              lblEmptyToken="mobile.licenses.none"
              [items]="licenses()?.value"
              [loading]="licenses()?.loading ?? true"
              [error]="licenses()?.error"
              (refreshData)="load()">
              @for (license of licenses()?.value; track license.recordId) {
                <pla-license-list-item
                  [license]="license"
                  [selected]="license === selectedItem()"
                  (chosen)="choose(license)" />
              }
            </pla-infinite-list>
          </div>
        }
        @if (selectedItem(); as license) {
          <pla-section>
            <pla-license-details [license]="license" />
          </pla-section>
        }
      </div>
      @if (canCreate() && !showsOnlyDetails()) {
        <pla-add-button [label]="'mobile.licenses.addLicense' | translate" (pressed)="addLicense()" />
      }
    </ion-content>
  `,
  styles: `
    .split {
      display: grid;
      grid-template-columns: 2fr 3fr;
    }
    .split pla-section {
      width: 100%;
    }
  `,
})
export class LicensesPage {
  private readonly store = inject(Store);
  private readonly rights = inject(EmployeeRightsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly licensesService = inject(LicensesService);
  private readonly forms = inject(FormOpener);
  private readonly page = injectPage();
  /**
   * Undefined until the service first emits, hence the `!!` in `shouldSplit`; until then the page
   * counts as narrow.
   */
  private readonly isWide = toSignal(inject(ResponsiveService).isSplitViewSupported);
  /**
   * Only the presence of the token counts, not its value.
   */
  private readonly isBesideHub = !!inject(splitViewOutlet, { optional: true });

  protected readonly jobCode = WorkflowJobCode.License;
  protected readonly id = injectPersonId();
  private readonly hubHref = hubHrefOf(this.id);
  /**
   * A snapshot: the two values below are read once and don't follow later changes of the route.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly recordId = this.params.get('recordId');
  /** As in this page's URL, so that the list and its records have the same one. */
  private readonly idInUrl = this.params.get('id') ?? MYSELF;
  /**
   * Starts with the route's record. On a wide page `choose` changes it without navigating, so it
   * can differ from `recordId`.
   */
  private readonly chosenId = signal(this.recordId);

  private readonly canView = follow(this.id, id =>
    this.rights.mayView(id, { own: true, team: 'CORE_TEAM_LICENSE_VIEW' }),
  );
  protected readonly canCreate = this.may('CORE_TEAM_LICENSE_CREATE');
  private readonly canUpdate = this.may('CORE_TEAM_LICENSE_UPDATE');
  private readonly canDelete = this.may('CORE_TEAM_LICENSE_DELETE');

  /**
   * Holds the person's id only once `canView` is truthy. Neither the selector below nor the load
   * in the constructor is given the id before that.
   */
  private readonly viewedId = computed(() => (this.canView() ? this.id() : ''));
  /** Kept current here, because the details are shown without the list. */
  protected readonly licenses = keepCurrent(
    follow(this.viewedId, id => this.store.select(licenseRecords.select(id))),
    () => this.load(),
  );
  protected readonly shouldSplit = computed(() => !!this.isWide() && !this.isBesideHub);
  /**
   * The chosen record wins if the list has it. Otherwise the split layout takes the first licence,
   * so its second column is filled even after the chosen one was removed; elsewhere no details
   * appear. With records 1 and 2 and nothing chosen, the split layout shows record 1 and the
   * others show only the list.
   */
  protected readonly selectedItem = computed(() => {
    const licenses = this.licenses()?.value ?? [];
    return (
      licenses.find(({ recordId }) => recordId === this.chosenId()) ?? (this.shouldSplit() ? licenses.at(0) : undefined)
    );
  });
  /** When the page is open beside the hub, the details are shown below the list. */
  protected readonly showsOnlyDetails = computed(() => !!this.recordId && !!this.selectedItem() && !this.isWide());
  /**
   * From details that stand alone, back leads to the person's list, otherwise to the hub. The id
   * is encoded because it can contain a character such as `|`.
   */
  protected readonly backHref = computed(() =>
    this.showsOnlyDetails() ? `/licenses/${encodeURIComponent(this.idInUrl)}` : this.hubHref(),
  );

  /** The licence that is being removed. */
  private readonly removedId = signal<string | null>(null);
  /**
   * An action without its right is dropped by spreading an empty array. The busy mark compares
   * record ids, so it stays with the licence being removed if the user selects another one
   * meanwhile.
   */
  protected readonly actions = computed(() => {
    const license = this.selectedItem();
    if (!license) return [];
    return [
      ...(this.canUpdate() ? [editAction(() => this.openForm(license))] : []),
      ...(this.canDelete()
        ? [{ ...deleteAction(() => this.remove(license)), isBusy: this.removedId() === license.recordId }]
        : []),
    ];
  });

  /**
   * The navigation is announced for the person's id itself, but the load is tied to `viewedId` and
   * so waits for the right to view.
   */
  constructor() {
    leaveWhenForbidden(this.canView);
    whenEntered(this.id, id => this.store.dispatch(NavigatedToLicensesListPage({ id })));
    whenEntered(this.viewedId, () => this.load());
  }

  /**
   * Returns nothing: the result arrives through the store entry that `licenses` follows.
   */
  protected load(): void {
    this.store.dispatch(licenseRecords.load({ eeid: this.id() }));
  }

  /**
   * A wide page only changes its selection. A narrow one navigates, so that going back returns to
   * the list.
   */
  protected choose({ recordId }: License): void {
    if (this.isWide()) this.chosenId.set(recordId);
    else this.navigation.forward('LicensesListDetailPage', { params: { id: this.idInUrl, recordId } });
  }

  protected addLicense(): void {
    this.openForm();
  }

  private openForm(license?: License): void {
    const form = async () => (await import('./license-form.component')).LicenseFormComponent;
    const employeeId = this.id();
    // Looks the record up again at each call, so the form can get values that were reloaded since
    // the page rendered. If the list no longer has the record, the licence passed in is used.
    const latest = () => this.licenses()?.value?.find(({ recordId }) => recordId === license?.recordId) ?? license;
    void this.forms.open(form, license ? () => ({ employeeId, license: latest() }) : { employeeId });
  }

  private async remove(license: License): Promise<void> {
    // Taken before the removal. Once a reload drops the licence, `showsOnlyDetails` turns false
    // and `backHref` would name the hub instead of the list.
    const list = this.showsOnlyDetails() && this.backHref();
    const isRemoved = await this.licensesService.remove(this.id(), license, () => this.removedId.set(license.recordId));
    // Reached after a refusal by the user and after a failed request too, because the service
    // resolves to false in both cases. The action therefore doesn't stay busy.
    this.removedId.set(null);
    // Beside or above a list there is no need to leave, as `selectedItem` follows the list by
    // itself.
    if (isRemoved && list) this.page.leave(list);
  }

  /**
   * Called from field initialisers, so `id` and `rights` must be declared above the fields that
   * use it.
   */
  private may(flag: FeatureFlagId) {
    return follow(this.id, id => this.rights.may(id, { own: true, team: [flag] }));
  }
}
