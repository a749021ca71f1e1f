export * from './talent/goals/list-item-progress-bar.component';
