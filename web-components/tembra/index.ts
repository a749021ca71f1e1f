import './utils/dom-guards';

export type { Components, JSX } from './components';
