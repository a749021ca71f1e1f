import './utils/dom-guards';

export type * from './components';
