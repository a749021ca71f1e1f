/*
 * Keeps push devices and their notification channels in memory. Devices are stored by device id,
 * but the channel routes find them by registration token, so a device has to be registered before
 * its channels can be read or switched. The channel list of a device is built on first use from
 * the company's products and the user's account, then kept and changed in place.
 */
import type { FastifyRequest } from 'fastify';
import {
  type ChannelConfiguration,
  PUSH_CHANNELS_PATH,
  PUSH_DEVICES_PATH,
  type PushDevice,
  type PushTokenChange,
} from '@tovira/core/push/push-api';
import type { Company, User } from '@stand-ins/records';
import type { MakeGatewayArea } from './area';
import { badRequest, notFound } from '../problem';

const channel = (code: string, ...subChannels: string[]): ChannelConfiguration => ({
  code,
  enabled: true,
  subChannels: subChannels.map(subChannel => ({ code: subChannel, enabled: true })),
});

/**
 * Builds new objects on each call, so switching a channel on one device leaves the others alone.
 * The pta channels depend on the user's own time product, the pzr channels on the products of the
 * company.
 */
function channelsFor({ products }: Company, { account }: User): ChannelConfiguration[] {
  return [
    channel('inbox.todo.root', 'inbox.todo', 'inbox.todo.myself'),
    channel('inbox.observing.root', 'inbox.observing', 'inbox.observing.myself', 'inbox.observing.myself.initiated'),
    channel('broadcast.root', 'broadcast'),
    channel('pay.root', 'pay.availability'),
    channel('people.safety.root', 'people.safety'),
    ...(account.timeProduct === 'PTA' ? [channel('pta.root', 'pta.timeoff', 'pta.schedule')] : []),
    ...(products.includes('velquist') ? [channel('pzr.root', 'pzr.schedule', 'pzr.timeoff')] : []),
  ];
}

type ChannelRequest = FastifyRequest<{
  Params: { code?: string };
  Querystring: { registrationToken?: string; eeid?: string };
}>;

const DEVICE_SCHEMA = {
  type: 'object',
  required: ['tenantId', 'eeid', 'registrationToken', 'deviceId', 'languageTag'],
  properties: { registrationToken: { type: 'string', minLength: 1 }, deviceId: { type: 'string', minLength: 1 } },
};

/** Devices that are registered for notifications, and their channels. */
export const pushArea: MakeGatewayArea = () => {
  const devices = new Map<string, PushDevice>();
  const channels = new Map<string, ChannelConfiguration[]>();

  function channelsOf({ query: { registrationToken }, company, user }: ChannelRequest): ChannelConfiguration[] {
    const device = [...devices.values()].find(known => known.registrationToken === registrationToken);
    // A device of another employee gets the same answer as an unknown one.
    if (!device || device.eeid !== user.eeid) throw notFound('This device is not registered for notifications.');
    const own = channels.get(device.deviceId) ?? channelsFor(company, user);
    // Even a plain read stores the list, because switchTo changes these very objects and a list
    // built anew would lose the change.
    channels.set(device.deviceId, own);
    return own;
  }

  const switchTo = (enabled: boolean) => (request: ChannelRequest) => {
    const own = channelsOf(request);
    const { code } = request.params;
    // Roots and sub-channels share one flat list, so a code can name either. Switching 'pay.root'
    // changes that entry alone and leaves 'pay.availability' as it was; without a code, everything
    // is switched.
    const all = own.flatMap(root => [root, ...root.subChannels]);
    const switched = code === undefined ? all : all.filter(candidate => candidate.code === code);
    if (switched.length === 0) throw notFound('No such notification channel.');
    for (const each of switched) each.enabled = enabled;
    return { enabled };
  };

  return {
    routes(gateway) {
      const register = { schema: { body: DEVICE_SCHEMA } };

      gateway.get<{ Querystring: { deviceId?: string } }>(PUSH_DEVICES_PATH, ({ query }) => {
        const device = devices.get(query.deviceId ?? '');
        if (!device) throw notFound('This device is not registered for notifications.');
        return device;
      });
      gateway.post<{ Body: PushDevice }>(PUSH_DEVICES_PATH, register, ({ body, user, company }, reply) => {
        if (body.eeid !== user.eeid || body.tenantId !== company.id) throw badRequest('The device is somebody else’s.');
        // Has to run before the device is stored, as it compares with the previous owner. Channels
        // of another employee are dropped, while the same person registering again keeps their
        // switches.
        if (devices.get(body.deviceId)?.eeid !== body.eeid) channels.delete(body.deviceId);
        devices.set(body.deviceId, body);
        return reply.code(201).send(body);
      });
      gateway.put<{ Body: PushTokenChange }>(PUSH_DEVICES_PATH, register, ({ body, user }) => {
        const { oldRegistrationToken, ...device } = body;
        const known = devices.get(device.deviceId);
        if (known?.registrationToken !== oldRegistrationToken || device.eeid !== user.eeid) {
          throw notFound('This device is not registered with the old token.');
        }
        // The channels hang on the device id, so they survive the change of token.
        devices.set(device.deviceId, device);
        return device;
      });

      gateway.get(PUSH_CHANNELS_PATH, request => channelsOf(request as ChannelRequest));
      for (const path of [PUSH_CHANNELS_PATH, `${PUSH_CHANNELS_PATH}/:code`]) {
        gateway.put(path, request => switchTo(true)(request as ChannelRequest));
        gateway.delete(path, request => switchTo(false)(request as ChannelRequest));
      }
    },
  };
};
