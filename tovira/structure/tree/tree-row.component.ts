/*
 * Renders one node of the tree as a table row with a cell each for name, type and menu. It keeps
 * no tree state: ids, classes and marks are computed from the node input, and clicks leave as
 * outputs for the parent to act on, so a row opens or closes only when a changed node comes back
 * in. Until its turn to be drawn, it shows the bare name without buttons or marks.
 */
import { Component, computed, input, output } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { PlaSharedModule, injectIsDrawn } from '@tovira/ui';
import { JOB, type BusinessStructureNode } from '../core';

/** The element id of the tree's table, and the prefix of its rows' classes. */
export const TREE_TABLE_ID = 'bs_data_tree';

/**
 * The row's button uses the result as both id and class, and the label's id is built on it, so
 * code that looks for the button should call this instead of composing the string.
 */
export const toggleButtonId = (node: BusinessStructureNode): string =>
  `${node.toHtmlStructureClassIndices(TREE_TABLE_ID)}-button`;

/**
 * A loading node shows the spinner in place of its toggle, even if it has children. A node that is
 * both invalid and affected gets both label classes but only the danger status. The type and menu
 * cells are present even when empty, which keeps the columns of all rows aligned.
 */
@Component({
  selector: 'tr[bsPaTreeRow]',
  imports: [PlaSharedModule, ZuvProgressCircular],
  template: `
    @let row = node();
    <!-- With 2000 rows, each element counts: until its turn, a row has only its cells and its name. -->
    <td [class.waiting]="!isDrawn()">
      @if (isDrawn()) {
        <div class="name">
          @if (row.isLoadingNode) {
            <span class="sign"
              ><zuv-progress-circular
                indeterminate
                size="small"
                [attr.aria-label]="'cxhr.positionStructure.structuresTree.loadingNode' | translate"
            /></span>
          } @else if (!row.hasChildren) {
            <span class="sign"></span>
          } @else {
            <button
              type="button"
              class="zuv-row-button zuv-table-row-button"
              [id]="buttonId()"
              [class]="buttonId()"
              [attr.aria-labelledby]="labelId()"
              [attr.aria-expanded]="row.isExpanded"
              (click)="rowToggled.emit()">
              <zuv-icon name="menu-caret-down" />
            </button>
          }
          <span
            class="label"
            [id]="labelId()"
            [class.affected]="applyAffectedNodeColorCode()"
            [class.invalid]="applyInvalidNodeColorCode()">
            @if (isJob()) {
              <button type="button" class="link" (click)="nameClicked.emit()">{{ row.name }}</button>
            } @else {
              {{ row.name }}
            }
            @if (applyInvalidNodeColorCode()) {
              <pla-status tone="danger">{{
                'cxhr.positionStructure.structuresTree.invalidNode' | translate
              }}</pla-status>
            } @else if (applyAffectedNodeColorCode()) {
              <pla-status tone="info">{{
                'cxhr.positionStructure.structuresTree.affectedNode' | translate
              }}</pla-status>
            }
          </span>
        </div>
      } @else {
        {{ row.name }}
      }
    </td>
    <td class="type">{{ isDrawn() ? row.type : '' }}</td>
    <td class="actions">
      @if (hasMenu() && isDrawn()) {
        <button
          type="button"
          class="zuv-row-button"
          aria-haspopup="menu"
          [disabled]="isBusy()"
          [attr.aria-label]="'cxhr.positionStructure.actionsFor' | translate: { name: row.name }"
          (click)="menuClicked.emit()">
          <zuv-icon name="menu-overflow" />
        </button>
      }
    </td>
  `,
  styleUrl: './tree-row.component.css',
  host: { '[id]': 'node().id', '[class]': 'classes()' },
})
export class BusinessStructureTreeRowComponent {
  readonly node = input.required<BusinessStructureNode>();
  readonly hasMenu = input(false);
  /** The tree is being changed, so the menu is disabled. */
  readonly isBusy = input(false);
  /**
   * The outputs carry no value, since the parent already knows which node it bound to this row.
   */
  readonly rowToggled = output();
  /**
   * Emitted for JOB nodes only, as other names are plain text.
   */
  readonly nameClicked = output();
  readonly menuClicked = output();

  /**
   * Guards the costly parts of the template. The toggle doesn't exist while this is false, so a
   * lookup by its id finds nothing yet.
   */
  protected readonly isDrawn = injectIsDrawn();
  protected readonly buttonId = computed(() => toggleButtonId(this.node()));
  /** The table would name the button after the number of its rows, which is 0 until they have been loaded. */
  protected readonly labelId = computed(() => `${this.buttonId()}-label`);
  protected readonly isJob = computed(() => this.node().typeCode === JOB);
  protected readonly applyAffectedNodeColorCode = computed(() => this.node().isAffected);
  protected readonly applyInvalidNodeColorCode = computed(() => this.node().isInvalid);
  /**
   * The first class encodes the node's position in the tree under the table's prefix. A closed
   * node with children is expandable and an open one expanded; a node without children is neither,
   * even if isExpanded is still true.
   */
  protected readonly classes = computed(() => {
    const { hasChildren, isExpanded, isSelected } = this.node();
    return {
      [this.node().toHtmlStructureClassIndices(TREE_TABLE_ID)]: true,
      'zuv-table-row-expandable': hasChildren && !isExpanded,
      'zuv-table-row-expanded': hasChildren && isExpanded,
      'zuv-table-row-selected': isSelected,
    };
  });
}
