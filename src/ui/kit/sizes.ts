// Every measure here is in density-independent pixels.

// Touch targets
export const MIN_TARGET_DP = 48;
export const LARGE_TARGET_DP = 64;

// App bar
export const APP_BAR_CAPSULE_DP = 48;
export const APP_BAR_MARGIN_DP = 6;
export const APP_BAR_SLOT_DP = 60;
export const APP_BAR_PHONE_SLOT_DP = 60;
export const APP_BAR_BUTTON_DP = 40;
export const AVATAR_DP = 36;
export const APP_BAR_HEIGHT_DP = 56;
export const APP_BAR_PHONE_HEIGHT_DP = 48;
export const UPDATE_POPOVER_WIDTH_DP = 380;
export const UPDATE_DIALOG_WIDTH_DP = 520;

// Side menu
export const MENU_WIDTH_DP = 340;
export const MENU_PHONE_WIDTH_DP = 320;
export const MENU_MARGIN_DP = 12;
export const MENU_MARK_DP = 40;

// Dialogs
export const DIALOG_WIDTH_DP = 540;
export const DIALOG_ICON_DP = 44;
export const HERO_ICON_DP = 64;
export const HERO_ICON_FILL_DP = 112;
export const STEP_BADGE_DP = 28;
export const SEND_DIALOG_WIDTH_DP = 720;
export const SEND_MODE_COLUMN_DP = 140;

// Sign-in and session screens
export const AUTH_BRAND_PANEL_DP = 520;
export const AUTH_BRAND_PANEL_PADDING_DP = 56;
export const AUTH_FORM_WIDTH_DP = 420;
export const AUTH_CARD_WIDTH_DP = 520;
export const AUTH_FIELD_HEIGHT_DP = 56;
export const AUTH_BRAND_MARK_DP = 44;
export const AUTH_TILL_ICON_DP = 52;

// Account menu
export const ACCOUNT_MENU_WIDTH_DP = 360;
export const ACCOUNT_MENU_AVATAR_DP = 48;
export const ACCOUNT_MENU_ROW_DP = 56;
export const ACCOUNT_MENU_ROW_PHONE_DP = 52;

// Lock screen
export const LOCK_PANEL_DP = 520;
export const LOCK_AVATAR_DP = 72;
export const LOCK_PHONE_ACCOUNT_DP = 76;
export const PIN_DOT_DP = 16;
export const PIN_PAD_WIDTH_DP = 300;
export const PIN_KEY_DP = 64;

// Account management
export const MANAGE_DIALOG_WIDTH_DP = 980;
export const MANAGE_DIALOG_HEIGHT_DP = 660;
export const MANAGE_LIST_DP = 340;
export const ACCOUNT_DETAIL_AVATAR_DP = 56;

// Home screens
export const HOME_COLUMN_DP = 480;
export const HOME_MARK_DP = 72;
export const HOME_MARK_COMPACT_DP = 48;
export const HOME_FOOTER_DP = 64;
export const HOME_FULL_HEIGHT_DP = 620;
export const LARGE_ACTION_DP = 64;
export const PHONE_ACTION_DP = 56;
export const HOME_ACTION_COMPACT_DP = 56;

// Lists and details
export const CONTENT_COLUMN_DP = 780;
export const LIST_ROW_DP = 76;
export const LIST_ROW_PHONE_DP = 72;
export const LIST_LEAD_DP = 44;
export const LIST_FILTER_BAR_DP = 60;
export const EMPTY_ICON_DP = 72;
export const DETAIL_SIDE_DP = 360;
export const DETAIL_FOOTER_DP = 76;
export const DETAIL_ACTION_DP = 52;

// Field work and scanning
export const SCAN_FRAME_DP = 240;
export const PROGRESS_BAR_DP = 8;
export const CHOICE_CARD_DP = 72;
export const REASON_CARD_DP = 64;
export const TAG_ICON_DP = 64;
