/*
 * Settles which schedule teams a caller may see or manage, and turns a requested date range into
 * days. `leads` judges a single team; `visibleTeam` finds a team and admits its members and
 * leaders, and `managedTeam` builds on it to admit leaders only.
 */
import { type Day, daysBetween, daysFrom, isDay, manages } from '@stand-ins/records';
import type { FastifyRequest } from 'fastify';
import { badRequest, forbidden, notFound } from '../../problem';
import type { Caller } from '../time/access';
import { vaqCompanyId } from '../time/vaq-common';
import { type ScheduleTeam, scheduleTeamsOf } from './vaq-schedule-teams';

export type ScheduleCaller = Caller & Pick<FastifyRequest, 'headers'>;

export interface Route<Body = unknown> {
  Params: Record<string, string>;
  Querystring: Record<string, string | undefined>;
  Body: Partial<Body> | undefined;
}

export const leads = ({ company, user }: Caller, team: ScheduleTeam) =>
  team.manager === user || manages(company, user, team.manager);

export function managedTeams(request: ScheduleCaller): ScheduleTeam[] {
  vaqCompanyId(request);
  return scheduleTeamsOf(request.company).filter(team => leads(request, team));
}

/** A team that the user works in or manages. */
export function visibleTeam(request: ScheduleCaller, teamId: unknown): ScheduleTeam {
  const coId = vaqCompanyId(request);
  // The company id must match too, so a team under another one is reported as not found.
  const team = scheduleTeamsOf(request.company).find(team => team.id === teamId && team.coId === coId);
  if (!team) throw notFound('No such schedule team.');
  if (!team.members.includes(request.user) && !leads(request, team)) throw forbidden('You are not in this team.');
  return team;
}

export function managedTeam(request: ScheduleCaller, teamId: unknown): ScheduleTeam {
  const team = visibleTeam(request, teamId);
  if (!leads(request, team)) throw forbidden('You do not manage this team.');
  return team;
}

export function daysOf({ startDate, endDate }: { startDate?: unknown; endDate?: unknown } = {}): Day[] {
  // Both ends count, so a difference of 62 allows at most 63 days. The checks with `isDay` come
  // first because the values arrive untyped.
  if (!isDay(startDate) || !isDay(endDate) || endDate < startDate || daysBetween(startDate, endDate) > 62) {
    throw badRequest('The dates are missing or wrong.');
  }
  return daysFrom(startDate, endDate);
}
