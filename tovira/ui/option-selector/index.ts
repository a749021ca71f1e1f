export * from './action-menu.service';
export * from './filter.pipe';
export * from './option-selector-modal.component';
export * from './option-selector.service';
export * from './selection-modal.service';
export * from './selector-configuration';
export * from './year-selector.component';
