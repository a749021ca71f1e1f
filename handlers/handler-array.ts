import type {} from '@shell/chrome/handler-loader';

window.zuvHandlers = ['velquist-handler', 'tovira-handler'];
window.importHandlers = ['velquist-handler'];

// The marks of started handlers outlive a reload of the page; the handlers do not.
for (const name of window.zuvHandlers) sessionStorage.removeItem(name);
