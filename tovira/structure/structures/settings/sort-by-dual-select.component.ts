/*
 * Moves org levels between a list of available ones and a list of chosen ones, and changes the
 * order of the latter. Inputs or openModal fill both lists; after that the component keeps its own
 * state until it is filled again. Levels are marked by title first and then added, removed or
 * moved, or they are passed in directly. A change by the user ends in notify, which updates the
 * signal and the subject before it emits the output, whereas filling emits no output. Company
 * levels can't be removed, added levels go above the job level, and a published structure can't be
 * changed.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  inject,
  input,
  output,
  signal,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { ZuvCard, ZuvList, ZuvModal, ZuvNavHeader } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaSharedModule } from '@tovira/ui';
import { BehaviorSubject, type Observable } from 'rxjs';
import { COMP, COMPONENT_COMPANY, JOB, MAST, MASTER_COMPANY, type OrgLevel } from '../../core';
import { EndsWithPageDirective } from '../../shared';

/** The first position below the two company levels. */
const FIRST_FREE_PLACE = 2;

const isJob = ({ orgTypeCode }: OrgLevel) => orgTypeCode === JOB;
const byTitle = (a: OrgLevel, b: OrgLevel) => a.orgTypeTitle.localeCompare(b.orgTypeTitle);
/**
 * Returns a new array instead of changing the old one, since a signal that gets the same array
 * back doesn't report a change.
 */
const toggled = (titles: string[], title: string) =>
  titles.includes(title) ? titles.filter(other => other !== title) : [...titles, title];

/** Chooses and orders the org levels of a structure. */
@Component({
  selector: 'bs-pa-sort-by-dual-select',
  imports: [EndsWithPageDirective, NgTemplateOutlet, PlaSharedModule, ZuvCard, ZuvList, ZuvModal, ZuvNavHeader],
  templateUrl: './sort-by-dual-select.component.html',
  styleUrl: './sort-by-dual-select.component.css',
})
export class SortByDualSelectComponent implements OnChanges {
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);

  /** Every level that can be chosen. */
  readonly sortFields = input<readonly OrgLevel[]>([]);
  /** The initial content of the two lists. */
  readonly availableItems = input<readonly OrgLevel[]>([]);
  readonly chosenItems = input<readonly OrgLevel[]>([]);
  readonly isStructurePublishedDisableRules = input(false);
  readonly availableItemsLabel = input('Available Items');
  readonly sortedItemsLabel = input('Sorted Items');
  readonly enabledSortByAddAll = input(false);
  readonly enabledSortByRemoveAll = input(false);
  /** Whether to show a text in place of an empty list of available levels. */
  readonly placeholder = input(false);
  readonly sortbyOrderlist = output<readonly OrgLevel[]>();

  readonly masterCompany = MASTER_COMPANY;
  readonly componentCompany = COMPONENT_COMPANY;
  readonly unselectedSortBy = signal<readonly OrgLevel[]>([]);
  readonly selectedSortBy = signal<readonly OrgLevel[]>([]);
  /**
   * Marks are kept as titles, not as objects or positions, so a mark stays with its level when the
   * level moves.
   */
  readonly pendingUnSelectedSelection = signal<string[]>([]);
  readonly pendingSelectedSelection = signal<string[]>([]);
  /**
   * Replays the latest list to a new subscriber, so the parent can read the current choice at once
   * without waiting for a change.
   */
  private readonly selectedSortOrgTypes$ = new BehaviorSubject<readonly OrgLevel[]>([]);
  private readonly floatingModal = viewChild.required(ZuvModal);
  protected readonly isFloating = signal(false);

  /** The index of the one marked level, or -1 if it may not be moved. Jobs stay at the bottom. */
  private readonly markedPlace = computed(() => {
    // With two or more marks the result is -1, as only one level can be moved at a time. With
    // none, the title is undefined and no level matches, which gives -1 as well.
    const [title, ...others] = this.pendingSelectedSelection();
    return others.length
      ? -1
      : this.selectedSortBy().findIndex(item => item.orgTypeTitle === title && !isJob(item) && !this.isFixed(item));
  });
  /**
   * In MAST COMP LOC DEPT JOB, LOC is at place 2 and can't go up, because COMP is above it. DEPT
   * at place 3 can. Place 0 matters if the company levels are absent.
   */
  readonly upDisabled = computed(() => [-1, 0, FIRST_FREE_PLACE].includes(this.markedPlace()));
  readonly downDisabled = computed(() => {
    // The last place a level can reach is the one above the job level. With JOB at place 4, a
    // level at place 3 can't go down. Without a job level, the end of the list is the limit.
    const jobPlace = this.selectedSortBy().findIndex(isJob);
    return [-1, (jobPlace < 0 ? this.selectedSortBy().length : jobPlace) - 1].includes(this.markedPlace());
  });

  ngOnChanges(changes: SimpleChanges): void {
    // Only these two inputs fill the lists again. A change of a label or of the published flag
    // must not discard what the user has chosen.
    if (changes['availableItems'] || changes['chosenItems']) this.fill(this.availableItems(), this.chosenItems());
  }

  getSelectedSortOrgTypes(): Observable<readonly OrgLevel[]> {
    return this.selectedSortOrgTypes$.asObservable();
  }

  /** Starts with these levels as the chosen ones. @public */
  openModal(selection: readonly OrgLevel[] = []): void {
    // The levels are compared as objects. The selection therefore has to consist of the same
    // objects as sortFields; a copy would still be listed as available.
    this.fill(
      this.sortFields().filter(item => !selection.includes(item)),
      selection,
    );
    this.isFloating.set(true);
    void this.floatingModal().present();
  }

  togglePendingUnselectedSelection({ orgTypeTitle }: OrgLevel): void {
    if (!this.isStructurePublishedDisableRules())
      this.pendingUnSelectedSelection.update(titles => toggled(titles, orgTypeTitle));
  }

  togglePendingSelectedSelection(item: OrgLevel): void {
    if (!this.isChosenDisabled(item))
      this.pendingSelectedSelection.update(titles => toggled(titles, item.orgTypeTitle));
  }

  addToSelectedSortBy(item?: OrgLevel): void {
    this.add(item ? [item] : this.marked(this.unselectedSortBy(), this.pendingUnSelectedSelection()));
  }

  removeFromSelectedSortBy(item?: OrgLevel): void {
    this.remove(item ? [item] : this.marked(this.selectedSortBy(), this.pendingSelectedSelection()));
  }

  moveAllUnselected(): void {
    // The available levels are sorted by title, so they are added in that order.
    this.add(this.unselectedSortBy());
  }

  moveAllSelected(): void {
    // Fixed levels are left out beforehand, because remove() refuses the whole list if it contains
    // one.
    this.remove(this.selectedSortBy().filter(item => !this.isFixed(item)));
  }

  move(step: -1 | 1): void {
    // Repeats the check of the buttons, so that the swap below never reaches outside the list,
    // past a company or past the job level.
    if (step < 0 ? this.upDisabled() : this.downDisabled()) return;
    const [items, place] = [[...this.selectedSortBy()], this.markedPlace()];
    // Swaps two neighbours in a copy. The mark isn't cleared, so the same level can be moved
    // several times in a row.
    [items[place], items[place + step]] = [items[place + step], items[place]];
    this.notify(items);
  }

  protected isChosenDisabled(item: OrgLevel): boolean {
    return this.isStructurePublishedDisableRules() || this.isFixed(item);
  }

  /** Don't compare the title only: it may be translated. */
  private isFixed({ orgTypeCode, orgTypeTitle }: OrgLevel): boolean {
    // Either sign is enough: the code works for translated titles, the title for a level with
    // another code.
    return (
      [MAST, COMP].includes(orgTypeCode) ||
      [this.masterCompany, this.componentCompany].some(title => orgTypeTitle.includes(title))
    );
  }

  /** Says so if the user has marked none. */
  private marked(items: readonly OrgLevel[], titles: readonly string[]): OrgLevel[] {
    const marked = items.filter(({ orgTypeTitle }) => titles.includes(orgTypeTitle));
    if (!marked.length) this.dialogs.show(this.translation.instant('mobile.common.noneSelected'));
    return marked;
  }

  private add(items: readonly OrgLevel[]): void {
    // Marks are cleared even if nothing is added, so none are left over for the next action.
    this.clearMarks();
    if (!items.length || this.isStructurePublishedDisableRules()) return;
    this.unselectedSortBy.update(available => available.filter(item => !items.includes(item)));
    const chosen = [...this.selectedSortBy()];
    const jobPlace = chosen.findIndex(isJob);
    // Inserts at the place of the job level, which moves down. DEPT and LOC added to MAST COMP JOB
    // are put at place 2 and give MAST COMP DEPT LOC JOB.
    chosen.splice(jobPlace < 0 ? chosen.length : jobPlace, 0, ...items);
    this.notify(chosen);
  }

  private remove(items: readonly OrgLevel[]): void {
    this.clearMarks();
    // All or nothing: if one level is fixed, the others stay too.
    if (!items.length || items.some(item => this.isChosenDisabled(item))) return;
    this.unselectedSortBy.update(available => [...available, ...items].sort(byTitle));
    this.notify(this.selectedSortBy().filter(item => !items.includes(item)));
  }

  private fill(available: readonly OrgLevel[], chosen: readonly OrgLevel[]): void {
    this.clearMarks();
    // Sorts a copy, as the input belongs to the parent. The chosen levels keep their order,
    // because that order is the user's choice.
    this.unselectedSortBy.set([...available].sort(byTitle));
    this.selectedSortBy.set(chosen);
    this.selectedSortOrgTypes$.next(chosen);
  }

  private clearMarks(): void {
    this.pendingUnSelectedSelection.set([]);
    this.pendingSelectedSelection.set([]);
  }

  private notify(chosen: readonly OrgLevel[]): void {
    // The signal and the subject come before the output, so a parent that reads the list in its
    // handler already gets the new one.
    this.selectedSortBy.set(chosen);
    this.selectedSortOrgTypes$.next(chosen);
    this.sortbyOrderlist.emit(chosen);
  }
}
