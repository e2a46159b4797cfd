import { useState } from 'react';
import { houseZone } from '../domain/time/house-zone';
import { houseNow } from '../store/server-clock';
import { dayInZone } from './kit/text/days';

/** The house's date as a page opened with it, as 2026-03-07: one left open past midnight keeps its day. */
export const useLocationToday = (): string => useState(() => dayInZone(houseNow(), houseZone()))[0];
