/** Paths and records of the user's life events and their tasks. Plain data: the stand-in gateway imports this file. */
export const TaskPath = {
  /** GET returns a list of `LifeEvent`s. */
  events: '/api/v1/employees/myself/life-events',
  /** GET returns a `TaskDetail`. */
  task: '/api/v1/employees/myself/tasks/:taskId',
} as const;

export interface LifeEvent {
  id: string;
  shortTitle: string;
  description: string;
  suggestedTasks?: { id: string; title: string }[] | null;
}

export interface TaskDetail {
  task: string;
  /** May hold markup. */
  taskDetails: string;
  /** Such as "2026-03-03", or a text that is shown as it is. So is `completedDate`. */
  assignedDate: string;
  completedDate: string | null;
  comments: string;
}
