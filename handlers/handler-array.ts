import type {} from '@shell/chrome/handler-loader';

window.zuvHandlers = ['velquist-handler', 'tovira-handler'];
window.importHandlers = ['velquist-handler'];

// Session storage survives a reload of the page, the handlers don't.
for (const name of window.zuvHandlers) sessionStorage.removeItem(name);
