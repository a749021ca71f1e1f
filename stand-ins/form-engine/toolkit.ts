/*
 * Gives the page its style sheet and puts `make` on `window` for scripts that run later.
 */
import type { EngineWindow } from './dom';

/**
 * The doubled class name outranks rules that name a class once. Error paragraphs stay hidden until
 * they get text.
 */
const STYLE = `
  body { font: 16px/1.4 'Noto Sans', system-ui, sans-serif; color: #1c1c1e; }
  .fe-component.fe-component { padding-block: 8px; }
  .control-label { display: block; font-weight: 600; }
  input[type=text], select { box-sizing: border-box; width: 100%; height: 48px; margin-top: 4px; padding: 0 12px; font: inherit; font-weight: 400; background: #fff; border: 1px solid #6d7677; border-radius: 8px; }
  input[type=checkbox] { width: 24px; height: 24px; margin: 10px 12px 10px 0; vertical-align: middle; }
  input[aria-invalid=true], select[aria-invalid=true] { border-color: #b3261e; }
  .error { margin: 4px 0 0; color: #8c1d18; }
  .error:empty { display: none; }
`;

/**
 * Sets properties, not attributes, so callers write `className`; `aria-describedby` needs
 * `setAttribute`.
 */
const make: EngineWindow['make'] = (tag, properties = {}, ...children) => {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...children);
  return element;
};

Object.assign(window, { make });
document.head.append(make('style', {}, STYLE));
