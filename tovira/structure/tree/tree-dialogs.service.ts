/*
 * Decides what a tree row's menu offers, and runs the menus, pickers, questions and toasts around
 * a change to the tree. Two pure functions work out the menu entries and the addable levels of a
 * node; the service turns such lists into menus whose promise yields the picked value. The text
 * keys sit in lookup objects indexed by action, so one word such as 'archive' selects the menu
 * label, the question and the result text. Nothing here changes the tree: a choice goes back to
 * the caller through a promise or a callback.
 */
import { Injectable, inject } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { ActionMenuService, OptionSelectorService, SelectorActionRole, SelectorMode } from '@tovira/ui/option-selector';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';
import { ToastService } from '@tovira/ui/overlays/toast.service';
import {
  COMP,
  JOB,
  MAST,
  labelsOf,
  titleOfLevel,
  type BusinessStructureNode,
  type OrgTypeRule,
  type OrgUnit,
} from '../core';

/**
 * The keys double as the ids of the menu entries: MenuEntry is derived from them, so a new key
 * doesn't compile until menuEntriesOf has a rule for it.
 */
const MENU_TEXTS = {
  add: 'cxhr.positionStructure.structuresTree.menuAddLink',
  addPosition: 'cxhr.positionStructure.structuresTree.menuAddPosition',
  remove: 'cxhr.positionStructure.removeLabel',
  archive: 'cxhr.positionStructure.structuresTree.menuArchiveLink',
};

/**
 * Each pair holds the success text first and the failure text second. tellResult takes them apart
 * by position, so swapping them would announce a failure as a success.
 */
const RESULT_TEXTS = {
  add: ['cxhr.positionStructure.snackBar.addMessage', 'cxhr.positionStructure.snackBar.errorMessage'],
  remove: [
    'cxhr.positionStructure.snackBar.removeSuccessMessage',
    'cxhr.positionStructure.snackBar.removeFailedMessage',
  ],
  archive: [
    'cxhr.positionStructure.snackBar.archiveSuccessMessage',
    'cxhr.positionStructure.snackBar.archiveFailedMessage',
  ],
};

/**
 * Each entry goes whole to DialogService.confirm, so its property names have to stay the ones that
 * method takes.
 */
const QUESTIONS = {
  remove: {
    header: 'cxhr.positionStructure.removeHeading',
    message: 'cxhr.positionStructure.structuresTree.removeMessage',
    confirm: 'cxhr.positionStructure.removeLabel',
  },
  archive: {
    header: 'cxhr.positionStructure.structuresTree.archiveHeading',
    message: 'cxhr.positionStructure.structuresTree.archiveMessage',
    confirm: 'cxhr.positionStructure.structuresTree.menuArchiveLink',
  },
};

/** An org level that was picked to be added below a node. */
export interface OrgTypeMenuEvent {
  node: BusinessStructureNode;
  event: OrgTypeRule;
}

/**
 * What tellResult needs to word a result after the node itself may be gone from the tree, hence
 * names and not the node.
 */
export interface NodeChange {
  kind: keyof typeof RESULT_TEXTS;
  orgUnit: string;
  orgType?: string;
}

/** The actions of the row menus. */
export interface TreeAbilities {
  canAddNodes: boolean;
  canRemoveNodes: boolean;
  canArchiveNodes: boolean;
  canArchiveComponentCompanies: boolean;
  canAddPositions: boolean;
}

type MenuEntry = keyof typeof MENU_TEXTS;

/** Which entries the menu of a node's row has. */
export function menuEntriesOf(node: BusinessStructureNode, abilities: TreeAbilities): MenuEntry[] {
  const { canAddNodes, canRemoveNodes, canArchiveNodes, canArchiveComponentCompanies, canAddPositions } = abilities;
  const isBelowTop = node.typeCode !== MAST;
  // The order of these keys is the order of the menu. A MAST node can't be removed, archived or
  // given a position, and a COMP node needs canArchiveComponentCompanies as well as
  // canArchiveNodes. An invalid node takes no additions but can still be removed or archived.
  const entries: Record<MenuEntry, boolean | undefined> = {
    add: canAddNodes && node.typeCode !== JOB && !node.isInvalid,
    addPosition: canAddPositions && isBelowTop && !node.isInvalid,
    remove: canRemoveNodes && isBelowTop,
    archive: canArchiveNodes && isBelowTop && (canArchiveComponentCompanies || node.typeCode !== COMP),
  };
  return (Object.keys(entries) as MenuEntry[]).filter(entry => entries[entry]);
}

/** The org levels that may be added below a node. */
export function levelsBelow({ typeCode }: BusinessStructureNode, rules: readonly OrgTypeRule[]): OrgTypeRule[] {
  // An exact code wins. Only without one does the first rule whose code contains the node's code
  // count, and then the order of the rules matters.
  const own =
    rules.find(({ orgTypeCode }) => orgTypeCode === typeCode) ??
    rules.find(({ orgTypeCode }) => orgTypeCode.includes(typeCode));
  // A node without a rule gets Infinity, and as no order is greater, nothing can be added below
  // it. With rules of order 1, 2 and 3 and a node at 2, only the third is left, and not even that
  // if it is JOB.
  const level = own?.order ?? Infinity;
  return rules.filter(({ order, orgTypeCode }) => order > level && orgTypeCode !== JOB);
}

/** What the tree asks its users, and tells them: the row menu, the choices for a new node, questions and results. */
@Injectable({ providedIn: 'root' })
export class TreeDialogsService {
  private readonly translate = inject(TranslationService);
  private readonly dialogs = inject(DialogService);
  private readonly menus = inject(ActionMenuService);
  private readonly selector = inject(OptionSelectorService);
  private readonly toasts = inject(ToastService);

  /**
   * An add entry that canAdd rules out stays in the menu but disabled, while entries that the
   * abilities rule out are missing from it.
   */
  chooseAction(node: BusinessStructureNode, abilities: TreeAbilities, canAdd: boolean): Promise<MenuEntry | undefined> {
    return this.menus.show({
      title: node.name,
      menuOptions: menuEntriesOf(node, abilities).map(uid => ({
        uid,
        title: this.translate.instant(MENU_TEXTS[uid]),
        disabled: uid === 'add' && !canAdd,
        isDestructive: uid === 'remove',
      })),
    });
  }

  /**
   * The rule itself is the uid of its entry, so the promise yields the picked rule and nobody has
   * to look it up by its title.
   */
  chooseLevel(node: BusinessStructureNode, levels: readonly OrgTypeRule[]): Promise<OrgTypeRule | undefined> {
    return this.menus.show({
      title: this.translate.instant('cxhr.positionStructure.structuresTree.addBelow', { name: node.name }),
      menuOptions: levels.map(level => ({ uid: level, title: titleOfLevel(level) })),
    });
  }

  /**
   * With no units left, a message takes the place of the picker and add is not called. Otherwise
   * add runs from the handler of the primary button.
   */
  chooseOrgUnit({ event }: OrgTypeMenuEvent, units: readonly OrgUnit[], add: (unit: OrgUnit) => void): void {
    if (!units.length)
      return this.dialogs.show(
        this.translate.instant('cxhr.positionStructure.structuresTree.noUnitsLeft'),
        titleOfLevel(event),
      );
    const labelOf = labelsOf(units);
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { value: titleOfLevel(event) },
      options: units.map(unit => ({ value: unit, label: { value: labelOf(unit) } })),
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'cxhr.positionStructure.structuresTree.menuAddLink' },
          isPrimary: true,
          // The handler gets a list although only one option can be selected; the value of its
          // first option is the whole unit.
          handler: ([option]: { value: OrgUnit }[]) => add(option.value),
        },
      ],
    });
  }

  confirm(kind: keyof typeof QUESTIONS, { name }: BusinessStructureNode): Promise<boolean> {
    return this.dialogs.confirm(QUESTIONS[kind], { name });
  }

  /** A node whose positions are held by employees can't be archived. */
  tellToUnassignEmployees({ name }: BusinessStructureNode): void {
    this.dialogs.show(
      this.translate.instant('cxhr.positionStructure.structuresTree.unassignMessage', { name }),
      this.translate.instant('cxhr.positionStructure.structuresTree.unassignHeading'),
    );
  }

  tellFailure(): void {
    this.dialogs.show(
      this.translate.instant('cxhr.positionStructure.structuresDataError.errorTextMessage'),
      this.translate.instant('cxhr.positionStructure.structuresDataError.heading'),
    );
  }

  tellResult({ kind, orgUnit, orgType }: NodeChange, error?: unknown): void {
    const [successKey, failureKey] = RESULT_TEXTS[kind];
    // This also runs for a success, when error is null or undefined, so refusalOf has to return
    // something falsy for those. A reason it does find is shown as it is and takes precedence over
    // the translated failure texts.
    const reason = refusalOf(error);
    if (reason) return this.toasts.showToast({ header: orgUnit, message: reason, type: ToastType.Danger });
    const translationKey = error ? changeFailureKey(error, failureKey) : successKey;
    this.toasts.showToastLocalized({
      // These two texts name the org unit themselves.
      header: [successKey, failureKey].includes(translationKey) ? undefined : orgUnit,
      translationKey,
      translationParams: { orgUnit, orgunit: orgUnit, orgType },
      type: error ? ToastType.Danger : ToastType.Success,
    });
  }
}
