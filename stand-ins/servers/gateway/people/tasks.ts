/*
 * Serves life events and the details of the tasks suggested for them, from fixed texts with dates
 * relative to today. The keys of the task map are the ids that the list of events hands out and
 * that the task route looks up again. New hires get an empty list, and no task is found for them.
 */
import { addDays, today } from '@stand-ins/records';
import { type LifeEvent, type TaskDetail, TaskPath } from '@tovira/people/tasks/tasks-api';
import { notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';

/**
 * Built anew on each call, so the dates move along with the calendar: the tasks were assigned nine
 * days ago, and the first was completed three days later, six days ago.
 */
function tasks(): Map<string, TaskDetail> {
  const assignedDate = addDays(today(), -9);
  return new Map([
    [
      'address',
      {
        task: 'Update your home address',
        taskDetails: 'Open <b>Personal information</b> and enter your new address, so that your tax forms reach you.',
        assignedDate,
        completedDate: addDays(today(), -6),
        comments: 'Done on the day of the move.',
      },
    ],
    [
      'contacts',
      {
        task: 'Check your emergency contacts',
        taskDetails: 'Make sure that their phone numbers are <b>still right</b>, and add somebody who lives near you.',
        assignedDate,
        completedDate: null,
        comments: '',
      },
    ],
  ]);
}

/** Life events, with the tasks that the company suggests for them. */
export const tasksArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get(TaskPath.events, ({ user }): LifeEvent[] =>
      user.isNewHire
        ? []
        : [
            {
              id: 'move',
              shortTitle: 'I have moved',
              description: 'A new address can change your taxes.',
              suggestedTasks: [...tasks()].map(([id, { task }]) => ({ id, title: task })),
            },
            {
              id: 'course',
              shortTitle: 'I have finished a course',
              description: 'Congratulations! There is nothing that you need to do.',
              suggestedTasks: [],
            },
          ],
    );
    gateway.get<{ Params: { taskId: string } }>(TaskPath.task, ({ user, params }) => {
      // This is false for a new hire and undefined for an unknown id; both end in the same error.
      const task = !user.isNewHire && tasks().get(params.taskId);
      if (!task) throw notFound('No such task.');
      return task;
    });
  },
});
