import type { User } from '@stand-ins/records';

const UNDER_REVIEW = ['idris.kamara', 'camille.roy'];

/**
 * Employees' changes to their own pay are saved at once, except for one employee in each country, whose manager must
 * approve them.
 */
export const approvalFor = ({ account }: User) => (UNDER_REVIEW.includes(account.userName) ? 'manager' : 'none');
