import type { User } from '@stand-ins/records';

const UNDER_REVIEW = ['idris.kamara', 'camille.roy'];

/** Changes to one's own pay apply at once, except for one employee in each country, whose manager approves them. */
export const approvalFor = ({ account }: User) => (UNDER_REVIEW.includes(account.userName) ? 'manager' : 'none');
