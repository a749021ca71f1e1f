import { onClick } from './shared/dom';
import type {} from './shared/event-bus';

onClick('back', () => window.fireEvent('navigateBack'));
onClick('icon', () => alert('this does nothing'));

// This page only sends messages.
window.handleEventBusMessage = () => undefined;
