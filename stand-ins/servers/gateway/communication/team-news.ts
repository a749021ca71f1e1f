/*
 * Computes news about people from their hiring date and employee number, and turns suggested tasks
 * into inbox items. The news itself is not stored: each request builds the events again through
 * newsOf, and a detail or a task is found by comparing ids. These ids must therefore come out the
 * same on the next request. What the user has already taken on is known from the inbox alone.
 */
import type { FastifyRequest } from 'fastify';
import {
  addDays,
  addMonths,
  addWorkdays,
  directReports,
  findPerson,
  fullName,
  manages,
  today,
  type Company,
  type Person,
} from '@stand-ins/records';
import { TASK_ASSIGNMENT_SOURCE } from '@tovira/communication/inbox/inbox-api';
import {
  TeamNewsPath,
  type NewTask,
  type TaskAssignment,
  type TeamNewsDetail,
  type TeamNewsPage,
} from '@tovira/communication/team-news/team-news-api';
import { escapeHtml } from '../../pages';
import { badRequest, forbidden, notFound, Refusal } from '../../problem';
import { dayFor, inLanguageOf } from '../../reader-language';
import type { MakeGatewayArea } from '../area';

interface TeamEvent {
  /**
   * Part of the news id, so one person must not have two events of the same kind.
   */
  kind: string;
  date: string;
  shortTitle: string;
  description: string;
  dueDate?: string;
  /** Title and HTML. */
  tasks: [string, string][];
}

/**
 * A person's events in the last year, such as their first day or an anniversary. Titles are in English, because they
 * are translated in the response.
 */
function eventsOf(reader: Person, person: Person): TeamEvent[] {
  const say = (text: string, values = {}) => inLanguageOf(reader, text, values);
  const name = person.preferredName ?? person.firstName;
  // For the tasks' HTML; the event's description takes the name as it is.
  const inHtml = escapeHtml(name);
  let years = 0;
  // Counts the full years of service. For somebody hired on 2022-03-10, the third anniversary is
  // still ahead on 2025-03-09, so years stops at 2 and date becomes 2024-03-10. During the first
  // year the result is 0, which leads to the event for joining.
  while (addMonths(person.hiredOn, 12 * (years + 1)) <= today()) years++;
  const date = addMonths(person.hiredOn, 12 * years);
  if (years === 0) {
    return [
      {
        kind: 'joined',
        date,
        shortTitle: 'Joined the team',
        description: say('{name} has started as {job}.', { name, job: person.jobTitle }),
        dueDate: addWorkdays(date, 5),
        tasks: [
          [
            'Hold a welcome meeting',
            say(
              '<p>Sit down with {name} for half an hour.</p><ul><li>Introduce the team.</li><li>Agree on the first month’s goals.</li></ul>',
              { name: inHtml },
            ),
          ],
          ['Choose a buddy', say('<p>Ask somebody to be there for {name}’s everyday questions.</p>', { name: inHtml })],
        ],
      },
    ];
  }
  const anniversary: TeamEvent = {
    kind: 'anniversary',
    date,
    shortTitle: 'Work anniversary',
    description: say(
      years === 1
        ? '{name} has been with us for one year, since {day}.'
        : '{name} has been with us for {years} years, since {day}.',
      { name, years, day: dayFor(reader, person.hiredOn) },
    ),
    tasks: [
      [
        'Say thank you',
        say('<p>Tell {name} what their work has meant this year, in person or {link}.</p>', {
          name: inHtml,
          link: `<a href="mailto:${person.email}">${say('by e-mail')}</a>`,
        }),
      ],
    ],
  };
  // Spreads the trainings over the staff without chance, so that rebuilt news agrees. Number
  // 410133 gives 410133 % 9 = 3: the event lies 4 days back, and the training is due in 15
  // workdays. Only offsets 0, 3 and 6 lead to a training.
  const offset = Number(person.eeid) % 9;
  const dueDate = addWorkdays(today(), 12 + offset);
  const training: TeamEvent = {
    kind: 'training',
    date: addDays(today(), -1 - offset),
    shortTitle: 'Safety training runs out',
    description: say('{name}’s safety training has to be repeated by {day}.', { name, day: dayFor(reader, dueDate) }),
    dueDate,
    tasks: [
      [
        'Book the refresher',
        say('<p>Find a day on which {name} can be spared for <strong>three hours</strong>, and book a place.</p>', {
          name: inHtml,
        }),
      ],
    ],
  };
  return offset % 3 === 0 ? [anniversary, training] : [anniversary];
}

/**
 * Newest first. This needs dates whose alphabetical order is their order in time, such as
 * 2025-03-09.
 */
const newsOf = (reader: Person, people: Person[]) =>
  people
    .flatMap(person =>
      eventsOf(reader, person).map(event => ({ ...event, person, id: `${person.eeid}-${event.kind}` })),
    )
    .sort((a, b) => b.date.localeCompare(a.date));

type News = ReturnType<typeof newsOf>[number];
type NewsRequest = FastifyRequest<{ Params: { teamNewsId: string }; Body: NewTask }>;

function row({ id, date, shortTitle, dueDate, person }: News, { coid }: Company) {
  const employeeInitials = person.firstName[0]! + person.lastName.split(' ').at(-1)![0]!;
  return {
    id,
    date,
    shortTitle,
    dueDate,
    employeeId: `${person.eeid}|${coid}`,
    employeeName: fullName(person),
    employeeInitials,
  };
}

export const teamNewsArea: MakeGatewayArea = ({ inbox }) => {
  function newsFor({ company, user, params }: NewsRequest): News {
    // News about anybody else is left out before the search, so its id gives the same 404 as one
    // that doesn't exist.
    const visible = company.people.filter(person => person === user || manages(company, user, person));
    const news = newsOf(user, visible).find(({ id }) => id === params.teamNewsId);
    if (!news) throw notFound('No such team news.');
    return news;
  }

  // A task counts as taken once the user has submitted an inbox item with the task's id. The POST
  // route below writes these two values, so both places must change together.
  const isCreated = ({ company, user }: NewsRequest, taskId: string) =>
    inbox.of(company).some(({ request }) => request.by === user && request.businessObjectId === taskId);

  // Users get no tasks from news about themselves. The index is part of the id, as in
  // 410133-training-0, so another order of an event's tasks would tie existing inbox items to the
  // wrong ones.
  const tasksOf = (request: NewsRequest, { id, tasks, person }: News) =>
    (person === request.user ? [] : tasks).map(([title, description], index) => ({
      id: `${id}-${index}`,
      title,
      description,
      isCreated: isCreated(request, `${id}-${index}`),
    }));

  return {
    routes(gateway) {
      gateway.get<{ Querystring: { eeid?: string; page?: string; limit?: string } }>(
        TeamNewsPath.list,
        ({ company, user, query }): TeamNewsPage => {
          const [page, limit] = [Number(query.page), Number(query.limit)];
          // Negated on purpose: a missing or non-numeric value becomes NaN, for which both
          // comparisons are false. The test `page < 1 || limit < 1` would let it through.
          if (!(page >= 1 && limit >= 1)) throw badRequest('The page or its size is missing.');
          const person = query.eeid === 'myself' ? user : findPerson(company, query.eeid);
          if (query.eeid && !(person && (person === user || manages(company, user, person))))
            throw forbidden('This employee does not work for you.');
          const news = newsOf(user, person ? [person] : directReports(company, user));
          // With 25 news and a limit of 10, page 2 is slice(10, 20), and 25 > 20 announces more;
          // page 3 holds the last five.
          return {
            items: news.slice((page - 1) * limit, page * limit).map(each => row(each, company)),
            hasMore: news.length > page * limit,
          };
        },
      );

      gateway.get(TeamNewsPath.detail, (request: NewsRequest): TeamNewsDetail => {
        const news = newsFor(request);
        return { ...row(news, request.company), description: news.description, suggestedTasks: tasksOf(request, news) };
      });

      const body = {
        type: 'object',
        required: ['suggestedTaskId', 'dueDate'],
        properties: { dueDate: { type: 'string', format: 'date' } },
      };
      gateway.post(TeamNewsPath.tasks, { schema: { body } }, (request: NewsRequest, reply) => {
        const { company, user, body } = request;
        const news = newsFor(request);
        const task = tasksOf(request, news).find(({ id }) => id === body.suggestedTaskId);
        if (!task) throw notFound('No such suggested task.');
        if (task.isCreated) throw new Refusal(409, { type: '/error.conflict', title: 'You have this task already.' });
        // The user is both sender and approver, so the task is theirs to complete.
        inbox.submit({
          company,
          by: user,
          about: news.person,
          approvers: [user],
          isNotice: true,
          source: TASK_ASSIGNMENT_SOURCE,
          businessObjectId: task.id,
          description: task.title,
          payload: { description: task.description, dueDate: body.dueDate } satisfies TaskAssignment,
          choices: [{ code: 'COMPLETE', name: 'Complete', outcome: 'approved', confirmTitle: 'Complete this task?' }],
        });
        return reply.code(204).send();
      });
    },
  };
};
