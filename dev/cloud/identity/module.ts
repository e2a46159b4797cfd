import type { PushPlatform } from '../../../src/api/schema-enums';
import { type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { refusal } from '../refusal';
import { grantsOf } from './access';
import { PERMISSION_KEYS } from '../../../src/domain/permission-keys';
import type { OnlineOrderChannel } from './records';

/** The caller's grants in a business: at the location that the call names, else at all of them. */
const grantsIn = (context: CloudContext, businessId: string) =>
  grantsOf(context).filter(
    (grant) =>
      grant.businessId === businessId && (context.locationId === null || grant.locationId === context.locationId),
  );

const locationOf = ({ state }: CloudContext, id: string) => state.locations.get(id)!;

export const identityModule: CloudModule = {
  Query: {
    me: { needs: null, resolve: (_, { user }) => user },
    myBusinesses: {
      needs: null,
      resolve: (_, context) =>
        [...new Set(grantsOf(context).map(({ businessId }) => businessId))].map((id) => ({
          ...context.state.businesses.get(id),
          myRoleName: grantsIn(context, id)[0]?.roleName ?? null,
        })),
    },
    locations: {
      needs: null,
      resolve: ({ businessId }: { businessId: string }, context) =>
        grantsOf(context)
          .filter((grant) => grant.businessId === businessId)
          .map(({ locationId }) => locationOf(context, locationId)),
    },
    location: { needs: null, resolve: ({ id }: { id: string }, context) => visibleLocation(context, id) },
    storefrontLocation: { needs: null, resolve: ({ id }: { id: string }, context) => visibleLocation(context, id) },
    myPermissions: {
      needs: null,
      resolve: ({ businessId }: { businessId: string }, context) => [
        ...new Set(grantsIn(context, businessId).flatMap(({ permissions }) => permissions)),
      ],
    },
    knownPermissionKeys: { needs: null, resolve: () => PERMISSION_KEYS },
    emitterHeader: {
      needs: null,
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.businesses.get(locationOf(context, locationId).businessId)!.emitter,
    },
    locationFiscalProvider: {
      needs: null,
      resolve: ({ locationId }: AtLocation, context) => ({
        locationId,
        receiptProvider: locationOf(context, locationId).receiptProvider,
      }),
    },
    orderVatRates: {
      needs: null,
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.businesses.get(locationOf(context, locationId).businessId)!.vatRates,
    },
    onlineOrderSettings: {
      needs: 'order.read',
      resolve: ({ locationId }: AtLocation, context) => ({
        locationId,
        channels: locationOf(context, locationId).onlineOrders,
      }),
    },
  },
  Mutation: {
    registerPushDevice: {
      needs: null,
      resolve: ({ input }: { input: PushDeviceInput }, { state, user }) =>
        Boolean(
          state.pushDevices.put({ id: input.deviceId, userId: user.id, token: input.token, platform: input.platform }),
        ),
    },
    unregisterPushDevice: {
      needs: null,
      resolve: ({ deviceId }: { deviceId: string }, { state, user }) => {
        const known = state.pushDevices.get(deviceId)?.userId === user.id;
        if (known) state.pushDevices.delete(deviceId);
        return known;
      },
    },
    setOnlineOrdersPaused: {
      needs: 'order.write',
      resolve: ({ input }: { input: AtLocation & Pick<OnlineOrderChannel, 'channel' | 'paused'> }, context) => {
        const location = locationOf(context, input.locationId);
        const old = location.onlineOrders.find(({ channel }) => channel === input.channel);
        if (!old?.enabled) throw refusal('BAD_REQUEST', 'online_orders_not_enabled');
        const changed = { ...old, paused: input.paused };
        const onlineOrders = location.onlineOrders.map((channel) => (channel === old ? changed : channel));
        context.state.locations.put({ ...location, onlineOrders });
        return changed;
      },
    },
  },
};

interface PushDeviceInput {
  deviceId: string;
  token: string;
  platform: PushPlatform;
}

/** A location one has nothing to do with looks like one that isn't there. */
const visibleLocation = (context: CloudContext, id: string) =>
  grantsOf(context).some(({ locationId }) => locationId === id) ? locationOf(context, id) : null;
