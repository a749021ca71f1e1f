import { Component, computed, inject, signal, type OnDestroy } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaSharedModule } from '@tovira/ui';
import {
  BS_HOME,
  BS_STRUCTURE_SETTINGS,
  BsPaFeatureFlagsService,
  BsPaTenantService,
  BusinessStructureListService,
  EDIT_STRUCTURE_RIGHTS,
  NEW_STRUCTURE_ID,
  StructureNavigation,
  StructureRulesService,
  StructureStatus,
  flagOf,
  type ImportProgress,
  type Structure,
} from '../../core';
import { ErrorBannerComponent, injectChange, injectFollow, reloadWhenOutdated } from '../../shared';
import { TreeListCardComponent } from './tree-list-card.component';

@Component({
  selector: 'bs-pa-structures-list-page',
  imports: [ErrorBannerComponent, PlaSharedModule, TreeListCardComponent, ZuvBanner],
  templateUrl: './structures-list.page.html',
  styleUrl: '../../shared/page.css',
  styles: `
    .cards {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(20rem, 100%), 1fr));
      gap: var(--zuv_ref_spacing_16);
    }
  `,
})
export class StructuresListPage implements OnDestroy {
  private readonly tenantService = inject(BsPaTenantService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly featureFlags = inject(BsPaFeatureFlagsService);
  private readonly publishLoaderMessage$ = inject(StructureRulesService).publishLoaderMessage$;
  private readonly navigation = inject(StructureNavigation);
  private readonly dialogs = inject(DialogService);
  private readonly change = injectChange();
  private readonly follow = injectFollow();

  protected readonly canAddEditBSTree = toSignal(this.featureFlags.areOn(...EDIT_STRUCTURE_RIGHTS), {
    initialValue: false,
  });
  private readonly featureFlagError = toSignal(this.featureFlags.hasErrorGettingSecurityRights());
  private readonly listError = toSignal(this.tenantService.getPollingErrors$());
  private readonly deleteError = toSignal(this.businessStructureListService.getDeleteStructureErrors$());
  private readonly deactivateError = toSignal(this.businessStructureListService.getDeactivateStructureErrors$());
  protected readonly hasError = computed(
    () => this.featureFlagError() || this.listError() || this.deleteError() || this.deactivateError(),
  );

  protected readonly structures = toSignal(this.tenantService.getStructureListData$(true));
  protected readonly publishedAndDrafts = computed(() =>
    (this.structures() ?? [])
      .filter(({ status }) => status !== StructureStatus.DEACTIVATED)
      .sort((a, b) => Number(b.status === StructureStatus.PUBLISHED) - Number(a.status === StructureStatus.PUBLISHED)),
  );
  protected readonly deactivated = computed(() =>
    (this.structures() ?? [])
      .filter(({ status }) => status === StructureStatus.DEACTIVATED)
      .sort((a, b) => (b.updatedOn ?? '').localeCompare(a.updatedOn ?? '')),
  );
  protected readonly structuresPositionData = computed(() =>
    Object.fromEntries((this.structures() ?? []).map(structure => [structure.id, structure])),
  );
  /** The slice holds the import of one structure: here the first, which is the published one if there is one. */
  protected readonly importPositionsUploadProgresStatusOnStructureList = signal<
    (ImportProgress & { id: string }) | null
  >(null);

  protected readonly showsPublishSuccess = signal(this.publishLoaderMessage$.value);
  protected readonly showsDeleteSuccess = signal(false);
  protected readonly showsDeactivateSuccess = signal(false);

  constructor() {
    this.publishLoaderMessage$.next(false);
    this.loadStructures();
    reloadWhenOutdated(
      () => !!(this.listError() || this.featureFlagError()),
      () => this.handleReload(),
      flagOf(this.tenantService.getLoadingStructureList$()),
      () => !!this.structures(),
    );
    this.follow('list', this.tenantService.getStructureListData$(true), () => this.followImport());
  }

  ngOnDestroy(): void {
    this.tenantService.pollBsTree(false);
    this.businessStructureListService.resetStructureChanges();
  }

  protected goBack(): void {
    this.navigation.back(BS_HOME);
  }

  protected handleAddStructureButtonClicked(): void {
    this.navigation.go(BS_STRUCTURE_SETTINGS, { id: NEW_STRUCTURE_ID });
  }

  protected async deleteTreeEventHandler({ id, title }: Structure): Promise<void> {
    const question = {
      header: 'cxhr.positionStructure.removeHeading',
      message: 'cxhr.positionStructure.cardListPage.confirmDeleteMessage',
      confirm: 'cxhr.positionStructure.removeLabel',
    };
    if (!(await this.dialogs.confirm(question, { name: title }))) return;
    this.showsDeleteSuccess.set(false);
    const successKey = 'cxhr.positionStructure.cardListPage.deleteSuccessMessage';
    if (!(await this.change(this.businessStructureListService.deleteStructure(id), { title, successKey }))) return;
    this.showsDeleteSuccess.set(true);
    this.loadStructures();
  }

  protected async deactivateTreeEventHandler({ id, title }: Structure): Promise<void> {
    const question = {
      header: 'cxhr.positionStructure.cardListPage.confirmDeactivationHeading',
      message: 'cxhr.positionStructure.cardListPage.confirmDeactivationMessage',
      confirm: 'cxhr.positionStructure.cardListPage.deactivateStructure',
    };
    if (!(await this.dialogs.confirm(question))) return;
    this.showsDeactivateSuccess.set(false);
    const successKey = 'cxhr.positionStructure.cardListPage.deactivateSuccessMessage';
    if (!(await this.change(this.businessStructureListService.deactivateStructure(id), { title, successKey }))) return;
    this.showsDeactivateSuccess.set(true);
    this.loadStructures();
  }

  protected dismissPublishSuccessBanner(): void {
    this.showsPublishSuccess.set(false);
  }

  protected dismissDeleteSuccessBanner(): void {
    this.showsDeleteSuccess.set(false);
  }

  protected dismissDeactivateSuccessBanner(): void {
    this.showsDeactivateSuccess.set(false);
  }

  /** Doesn't repeat a failed change: after a time-out it may have been made, which the reloaded list then shows. */
  protected handleReload(): void {
    if (this.featureFlagError()) this.featureFlags.fetchPaFlagServiceInstance();
    this.businessStructureListService.resetStructureChanges();
    this.loadStructures();
  }

  private loadStructures(): void {
    this.tenantService.pollBsTree(true);
  }

  private followImport(): void {
    const id = this.publishedAndDrafts().at(0)?.id;
    if (!id || id === this.importPositionsUploadProgresStatusOnStructureList()?.id) return;
    this.businessStructureListService.resetUploadProgressState$(id);
    this.follow('import', this.businessStructureListService.getImportPositionsUploadProgresStatus$(id), progress =>
      this.importPositionsUploadProgresStatusOnStructureList.set({ ...progress, id }),
    );
  }
}
