/*
 * Accepts a JSON object as feedback, refuses null, arrays and plain values, and keeps nothing of
 * it.
 */
import type { MakeGatewayArea } from './area';
import { badRequest } from '../problem';

export const appFeedbackArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.post('/api/v1/feedback/submit', ({ body }) => {
      if (typeof body !== 'object' || body === null || Array.isArray(body))
        throw badRequest('Feedback is a JSON record.');
      return { received: true };
    });
  },
});
