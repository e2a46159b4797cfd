/*
 * Describes the three exchanges a till has with a card terminal and hands each to runExchange,
 * which does the talking. They differ in payload, parser and time limits. A payment alone reports
 * its stages, can be aborted and may keep its line open afterwards; the two queries are short and
 * end by themselves.
 */
import type { CardTerminalDeps } from './connect-over-tcp';
import { runExchange } from './exchange';
import type { CardExchangeResult, ExchangeStage } from './exchange-plan';
import { buildLastResultPayload, buildPaymentPayload, buildStatusPayload } from './protocol/requests';
import {
  parsePaymentResponse,
  parseStatusResponse,
  type EcrPaymentResponse,
  type EcrStatusResponse,
} from './protocol/responses';

/** Where a card terminal answers, and as whom the till speaks to it. */
export interface CardTerminalConfig {
  /**
   * With this or the port null, runExchange answers unreachable without trying to connect.
   */
  ip: string | null;
  port: number | null;
  tid: string;
  cashRegisterId: string;
}

export interface CardPaymentExchange {
  config: CardTerminalConfig;
  amountCents: number;
  printText?: string;
  onState?: (stage: ExchangeStage) => void;
  signal?: AbortSignal;
}

const DEFAULT_PRINT_TEXT = 'PAGAMENTO CARTA';
/** A guest looks for the card, and then for the PIN. */
const PAYMENT_TOTAL_TIMEOUT_MS = 90_000;
const QUERY_TOTAL_TIMEOUT_MS = 10_000;

const idsOf = ({ tid, cashRegisterId }: CardTerminalConfig) => ({ terminalId: tid, cashRegisterId });

export async function runCardPayment(
  deps: CardTerminalDeps,
  { config, amountCents, printText, onState, signal }: CardPaymentExchange,
): Promise<CardExchangeResult<EcrPaymentResponse>> {
  // staysOpen matters once the request is written: an abort then returns at once, with an openLine
  // on which the answer can still arrive.
  return runExchange(deps, {
    label: 'pagamento',
    ip: config.ip,
    port: config.port,
    payload: buildPaymentPayload({ ...idsOf(config), amountCents, printText: printText ?? DEFAULT_PRINT_TEXT }),
    parse: parsePaymentResponse,
    connectTimeoutMs: 3000,
    totalTimeoutMs: PAYMENT_TOTAL_TIMEOUT_MS,
    onState,
    signal,
    staysOpen: true,
  });
}

export async function askLastResult(
  deps: CardTerminalDeps,
  config: CardTerminalConfig,
): Promise<CardExchangeResult<EcrPaymentResponse>> {
  // The last result is read by the same parser as a payment, so both give a value of the same
  // shape.
  return runExchange(deps, {
    label: 'ultimo esito',
    ip: config.ip,
    port: config.port,
    payload: buildLastResultPayload(idsOf(config)),
    parse: parsePaymentResponse,
    connectTimeoutMs: 2000,
    totalTimeoutMs: QUERY_TOTAL_TIMEOUT_MS,
  });
}

export async function probeTerminalStatus(
  deps: CardTerminalDeps,
  config: CardTerminalConfig,
): Promise<CardExchangeResult<EcrStatusResponse>> {
  return runExchange(deps, {
    label: 'sonda di stato',
    ip: config.ip,
    port: config.port,
    payload: buildStatusPayload(config.tid || undefined),
    parse: parseStatusResponse,
    connectTimeoutMs: 500,
    totalTimeoutMs: QUERY_TOTAL_TIMEOUT_MS,
  });
}
