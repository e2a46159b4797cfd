import { useMemo } from 'react';
import { footerRemainingCentsOf } from '../../checkout/services/order-money';
import { newKitchenLineCount } from '../../domain/order-lines/order-item';
import { readCover } from '../../store/catalogue/readers/menus';
import { orderTotals } from '../../store/orders/order-totals';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import type { SessionMenuOption } from '../../store/session/session-menus';
import { isShownInRegister } from '../../sync/gestures/lines/register-lines';
import { registerActionsFeed } from './register-actions';
import type { RegisterPage, RegisterState } from './register-page';
import type { RegisterViewProps } from './register-view-props';
import type { ShownOrder } from './shown-order';

type Gestures = Pick<
  RegisterViewProps,
  | 'onToggleLine'
  | 'onReorderLines'
  | 'onStepLine'
  | 'onSplitLine'
  | 'canSplitLine'
  | 'onPick'
  | 'onSendCourse'
  | 'onSubmit'
  | 'onModeChange'
  | 'onConfirmStateChange'
  | 'onSelectionConsumed'
  | 'onBlocked'
  | 'onChanged'
>;
