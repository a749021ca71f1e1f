/*
 * Builds the employment terms that person records spread in; salaried people get fixed hours,
 * while hourly ones bring their own start.
 */
import type { Job } from './types';

type Terms = Omit<Job, 'jobTitle' | 'hiredOn'>;

export function salaried(department: string, payRate: number): Terms {
  return { department, payBasis: 'salaried', payRate, weeklyHours: 40, startsAt: '08:30' };
}

export function hourly(department: string, payRate: number, startsAt: string, weeklyHours = 40): Terms {
  return { department, payBasis: 'hourly', payRate, weeklyHours, startsAt };
}
