/*
 * Cleans and checks lottery codes, and decides when a checkout shows the code and when the amount
 * lets it go to the printer.
 */
import { PAYMENT_METHOD_RULES } from '../payment-methods';
import type { CheckoutDocument, PaymentMethod } from '../payment-vocabulary';

/**
 * Matches capitals only, so text must go through normalizeLotteryCode first: "ab12 cd34" passes as
 * AB12CD34.
 */
const LOTTERY_CODE = /^[A-Z0-9]{8}$/;
const LOTTERY_THRESHOLD_CENTS = 100;

export const normalizeLotteryCode = (text: string) => text.replace(/\s/g, '').toUpperCase();

export const isValidLotteryCode = (text: string) => LOTTERY_CODE.test(normalizeLotteryCode(text));

export const isElectronicMethod = (method: PaymentMethod) => PAYMENT_METHOD_RULES[method].isElectronic;

/** Only receipts paid electronically take part in the lottery. */
export const lotteryRowVisible = (checkout: { document: CheckoutDocument; method: PaymentMethod }) =>
  checkout.document === 'receipt' && isElectronicMethod(checkout.method);

/** Receipts under one euro don't take part. */
export const lotterySentToPrinter = (amountCents: number) => amountCents >= LOTTERY_THRESHOLD_CENTS;
