/** What the app and the gateway agree on about the user's life events and their tasks. Plain data, shared with the server. */
export const TaskPath = {
  /** GET answers a list of `LifeEvent`s. */
  events: '/api/v1/employees/myself/life-events',
  /** GET answers a `TaskDetail`. */
  task: '/api/v1/employees/myself/tasks/:taskId',
} as const;

export interface LifeEvent {
  id: string;
  shortTitle: string;
  description: string;
  suggestedTasks: { id: string; title: string }[];
}

export interface TaskDetail {
  task: string;
  /** May hold markup. */
  taskDetails: string;
  assignedDate: string;
  completedDate: string | null;
  comments: string;
}
