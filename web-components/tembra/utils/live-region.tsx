import { type VNode, h } from '@stencil/core';

type Children = VNode | string | null | undefined | Children[];

/** A text that is never shown, for an element to name in its "aria-describedby". */
export function renderDescribedBySpan({ id }: { id: string }, children?: Children): VNode {
  return (
    <span id={id} aria-hidden="true" style={{ width: '0', height: '0', display: 'none' }}>
      {children}
    </span>
  );
}

interface LiveRegionProps {
  class?: string;
  'aria-live'?: string;
  'aria-atomic'?: string;
  'aria-relevant'?: string;
  'aria-describedby'?: string;
  'aria-hidden'?: string;
  id?: string;
  role?: string;
}

/** A box whose text screen readers announce when it changes. */
export function renderLiveRegion(props: LiveRegionProps | null, children?: Children): VNode {
  return (
    <div
      class={props?.class}
      aria-live={props?.['aria-live'] || 'polite'}
      aria-atomic={props?.['aria-atomic'] || 'true'}
      aria-relevant={props?.['aria-relevant'] || 'all'}
      aria-describedby={props?.['aria-describedby'] || undefined}
      aria-hidden={props?.['aria-hidden'] || undefined}
      id={props?.id || undefined}
      role={props?.role || undefined}>
      {children}
    </div>
  );
}

const NO_ROOM = {
  position: 'absolute',
  width: '0',
  height: '0',
  margin: '0',
  padding: '0',
  border: '0',
  overflow: 'hidden',
  clipPath: 'inset(50%)',
  whiteSpace: 'nowrap',
};

/** A text that takes no room and is read out only while `show` is true. */
export function renderAnnouncementSpan({ show }: { show: boolean }, children?: Children): VNode {
  return (
    <span aria-hidden={show ? undefined : 'true'} style={{ ...NO_ROOM, display: show ? 'block' : 'none' }}>
      {children}
    </span>
  );
}

const pending = new Map<string, ReturnType<typeof setTimeout>>();

/**
 * Runs the callback once calls with the same source text have paused. Callers make a new callback for each call, so its
 * text is what identifies it: the last of several elements that announce at the same time wins.
 */
export function debounceByKey(callback: () => void, delay = 200): void {
  const key = String(callback);
  clearTimeout(pending.get(key));
  pending.set(
    key,
    setTimeout(() => {
      pending.delete(key);
      callback();
    }, delay),
  );
}
