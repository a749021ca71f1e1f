import type { Role } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';

const OPEN_ITEMS: Record<Role, number> = { employee: 2, manager: 7, administrator: 23 };

export const inboxArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get('/api/v1/inbox/items/todo/count', ({ user }, reply) =>
      reply.type('application/json').send(String(OPEN_ITEMS[user.account.role])),
    );
  },
});
