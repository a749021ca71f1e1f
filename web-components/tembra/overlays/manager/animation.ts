type Value = string | number;

const TRANSFORM = /^(translate|scale|rotate|skew)(3d|[XYZ])?$/;
/** A hidden web view runs no animations: they count as finished this many milliseconds after their time. */
const TIMEOUT_MARGIN = 100;

/**
 * Moves values of elements from a start to an end, and leaves them there. Missing elements are skipped.
 */
export class Animation {
  /** Whether it played to its end. */
  hasCompleted = false;

  private readonly elements: HTMLElement[] = [];
  private readonly children: Animation[] = [];
  private readonly values: { property: string; from: Value; to: Value }[] = [];
  private readonly before: ((element: HTMLElement) => void)[] = [];
  private readonly after: ((element: HTMLElement) => void)[] = [];
  private curve?: string;
  private time?: number;
  private playing: globalThis.Animation[] = [];
  private stop?: () => void;
  private isDestroyed = false;

  addElement(element: Element | null | undefined): this {
    if (element instanceof HTMLElement) this.elements.push(element);
    return this;
  }

  /** Plays another animation together with this one, with this one's duration unless it has its own. */
  add(child: Animation): this {
    this.children.push(child);
    return this;
  }

  /** A style property, or one function of "transform" such as "translateY". */
  fromTo(property: string, from: Value, to: Value): this {
    this.values.push({ property, from, to });
    return this;
  }

  easing(curve: string): this {
    this.curve = curve;
    return this;
  }

  /** In milliseconds. With 0 the animation, including its children, jumps to its end. */
  duration(time: number): this {
    this.time = time;
    return this;
  }

  beforeAddClass(name: string): this {
    this.before.push(({ classList }) => classList.add(name));
    return this;
  }

  afterAddClass(name: string): this {
    this.after.push(({ classList }) => classList.add(name));
    return this;
  }

  afterRemoveClass(name: string): this {
    this.after.push(({ classList }) => classList.remove(name));
    return this;
  }

  /** Resolves at the end, and as soon as the animation is destroyed. */
  async playAsync(): Promise<void> {
    if (this.isDestroyed) return;
    const time = this.time ?? 0;
    this.start(time, this.curve ?? 'linear');
    if (time > 0) await this.end(time);
    if (this.isDestroyed) return;
    this.finish();
    this.hasCompleted = true;
  }

  /** Stops the animation and restores the elements' own styles. */
  destroy(): void {
    this.isDestroyed = true;
    this.clear();
    this.stop?.();
  }

  private start(time: number, curve: string): void {
    for (const element of this.elements) {
      for (const step of this.before) step(element);
      if (time <= 0 || !this.values.length) continue;
      const keyframes = [this.keyframe('from'), this.keyframe('to')];
      this.playing.push(element.animate(keyframes, { duration: time, easing: curve, fill: 'both' }));
    }
    for (const child of this.children) child.start(time && (child.time ?? time), child.curve ?? curve);
  }

  private end(time: number): Promise<void> {
    return new Promise(resolve => {
      const timer = setTimeout(resolve, this.longest(time) + TIMEOUT_MARGIN);
      this.stop = () => {
        clearTimeout(timer);
        resolve();
      };
      void Promise.allSettled(this.running().map(({ finished }) => finished)).then(this.stop);
    });
  }

  private finish(): void {
    const end = this.keyframe('to');
    for (const element of this.elements) Object.assign(element.style, end);
    for (const child of this.children) child.finish();
    this.clear();
    for (const element of this.elements) for (const step of this.after) step(element);
  }

  private clear(): void {
    for (const animation of this.playing) animation.cancel();
    this.playing = [];
    for (const child of this.children) child.clear();
  }

  private running(): globalThis.Animation[] {
    return [...this.playing, ...this.children.flatMap(child => child.running())];
  }

  private longest(time: number): number {
    return Math.max(time, ...this.children.map(child => child.longest(child.time ?? time)));
  }

  private keyframe(at: 'from' | 'to'): Record<string, string> {
    const frame: Record<string, string> = {};
    for (const value of this.values) {
      if (TRANSFORM.test(value.property)) {
        frame['transform'] = `${frame['transform'] ?? ''} ${value.property}(${value[at]})`.trim();
      } else {
        frame[value.property] = String(value[at]);
      }
    }
    return frame;
  }
}
