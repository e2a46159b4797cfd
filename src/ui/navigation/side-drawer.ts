import { getDrawerStatusFromState } from '@react-navigation/drawer';
import { DrawerActions, type DrawerNavigationState, type ParamListBase } from '@react-navigation/native';
import { posNavigationRef } from './pos-navigation-ref';

export const openMenu = () => posNavigationRef.dispatch(DrawerActions.openDrawer());
export const closeMenu = () => posNavigationRef.dispatch(DrawerActions.closeDrawer());

export const isMenuOpen = () =>
  getDrawerStatusFromState(posNavigationRef.getRootState() as DrawerNavigationState<ParamListBase>) === 'open';
