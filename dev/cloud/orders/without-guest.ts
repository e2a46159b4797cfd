/** Of an order that doesn't say whom it is for, where it goes or when. */
export const WITHOUT_GUEST = {
  kitchenReleaseAt: null,
  customerId: null,
  customerName: null,
  customerPhone: null,
  scheduledAt: null,
  expectedAt: null,
  addressId: null,
  deliveryStreet: null,
  deliveryHouseNumber: null,
  deliveryPostalCode: null,
  deliveryCity: null,
  deliveryProvince: null,
  deliveryNotes: null,
  deliveryZoneId: null,
} as const;
