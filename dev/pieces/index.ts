// Parts of the till on a page of their own, to look at and to test them without everything around them. To change one
// while it is open: cd dev/pieces && EXPO_NO_TYPESCRIPT_SETUP=1 ../../node_modules/.bin/expo start --port 8090
// Each page runs once it is chosen.
const PIECES: Record<string, () => unknown> = {
  'account-pages': () => require('./account-pages/page'),
  'account-shell': () => require('./account-shell/page'),
  customers: () => require('./customers/page'),
  'documents-pages': () => require('./documents-pages/page'),
  'shell-pages': () => require('./shell-pages/page'),
  'sqlite-browser': () => require('./sqlite-browser/page'),
  'ui-gallery': () => require('./ui-gallery/page'),
  'whole-till': () => require('./whole-till/page'),
  works: () => require('./works/page'),
};

const chosen = PIECES[window.location.pathname.slice(1)];
if (chosen) chosen();
else document.body.textContent = `Apri ${Object.keys(PIECES).join(', ')}`;
