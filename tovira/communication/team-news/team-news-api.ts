/** What the app and the gateway agree on for team news. Plain data, shared with the server. */
export const TeamNewsPath = {
  /** GET with `page` (from 1), `limit` and perhaps one person's `eeid` returns a `TeamNewsPage`. */
  list: '/api/v1/team-news',
  /** GET returns a `TeamNewsDetail`. */
  detail: '/api/v1/team-news/:teamNewsId',
  /** POST a `NewTask`: it arrives in the user's inbox, with a `TaskAssignment` as its payload. */
  tasks: '/api/v1/team-news/:teamNewsId/tasks',
} as const;

export interface TeamNews {
  id: string;
  date: string;
  employeeId: string;
  employeeInitials: string;
  employeeName: string;
  shortTitle: string;
  dueDate?: string;
}

export interface TeamNewsPage {
  items?: TeamNews[];
  hasMore?: boolean;
}

export interface TeamNewsDetail extends TeamNews {
  description?: string;
  suggestedTasks?: SuggestedTask[];
}

interface SuggestedTask {
  id: string;
  title: string;
  /** HTML. */
  description: string;
  /** The user has accepted the task. */
  isCreated?: boolean;
}

export interface NewTask {
  suggestedTaskId: string;
  dueDate: string;
}

export interface TaskAssignment {
  /** HTML. */
  description?: string;
  dueDate?: string;
}
