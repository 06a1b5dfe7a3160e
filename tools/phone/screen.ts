/*
 * Plays the native side of React Native's Fabric renderer. React builds Drawn nodes through
 * `nativeFabricUIManager`, `completeRoot` makes a finished set the shown tree, and `settle` then
 * sends the layout and load events a real screen would. Events travel back through `fire` to the
 * handler React registered, which must be there before the first one. `nodes` and `nameOf` let a
 * caller search the tree last committed.
 */
import type { Loose, World } from './world';

export type Drawn = { tag: number; kind: string; props: Loose; children: Drawn[]; handle: unknown };

const SIZE = { width: 390, height: 844 };
const INSETS = { top: 24, bottom: 24, left: 0, right: 0 };
const TEXT = ['RCTText', 'RCTVirtualText'];

/** The phone's screen: takes what the app draws and hands touches back. It knows no real layout, only plausible sizes. */
export function createScreen(
  { world, enter, after, json }: World,
  complain: (text: string) => void,
  showPage: (view: Drawn) => void,
) {
  let drawn: Drawn[] = [];
  let dispatch: Loose = null;
  let priority = 32;
  // Tags survive cloning, so a node hears of its layout once and not after each commit.
  const measured = new Set<number>();

  // Only numeric sizes count: a width of `'50%'` becomes 390. Without a numeric height a scroll
  // view is 700 high and anything else 60.
  const sizeOf = ({ kind, props }: Drawn) => ({
    width: typeof props.width === 'number' ? props.width : SIZE.width,
    height: typeof props.height === 'number' ? props.height : kind.includes('Scroll') ? 700 : 60,
  });
  // The children go into a new array, so appending to the clone leaves the tree still on screen
  // untouched. New props are laid over the old ones.
  const clone = (node: Drawn, props?: object, children: Drawn[] = node.children): Drawn => ({
    ...node,
    props: { ...node.props, ...props },
    children: [...children],
  });
  const measure = (node: Drawn, tell: (...values: number[]) => void) => {
    const { width, height } = sizeOf(node);
    after(() => tell(0, 0, width, height, 0, 0));
  };

  // React asks for the current priority while it handles the event, so it is set just around the
  // dispatch. `enter` catches what the app throws, so the reset still happens.
  function fire(node: Drawn, type: string, payload: object = {}, urgency = 2) {
    priority = urgency;
    enter(() => dispatch(node.handle, type, json({ ...payload, target: node.tag })))();
    priority = 32;
  }

  // Yields parents before their children, in drawing order. A hidden node takes its whole subtree
  // with it.
  function* all(nodes = drawn, parent?: Drawn): Generator<[Drawn, Drawn | undefined]> {
    for (const node of nodes) {
      // Pages below the top one stay mounted but are taken off the screen.
      if (node.props.display === 'none' || node.props.activityState === 0) continue;
      yield [node, parent];
      yield* all(node.children, node);
    }
  }

  function settle() {
    // Works on a copy of the list, as an event can make the app commit a new tree meanwhile; nodes
    // that arrive that way are handled by the `settle` of their own commit.
    for (const [node] of [...all()]) {
      if (measured.has(node.tag)) continue;
      measured.add(node.tag);
      const layout = { x: 0, y: 0, ...sizeOf(node) };
      if (node.props.onLayout) fire(node, 'topLayout', { layout }, 32);
      if (node.kind === 'RNCSafeAreaProvider') fire(node, 'topInsetsChange', { insets: INSETS, frame: layout }, 32);
      if (node.kind === 'RNCWebView') showPage(node);
      if (node.kind === 'RCTImageView') fire(node, 'topLoad', { source: { width: 100, height: 100, uri: '' } }, 32);
    }
  }

  world.nativeFabricUIManager = {
    createNode: (tag: number, kind: string, _root: number, props: object, handle: unknown): Drawn => ({
      tag,
      kind,
      props: props ?? {},
      children: [],
      handle,
    }),
    cloneNode: (node: Drawn) => clone(node),
    cloneNodeWithNewChildren: (node: Drawn, children: Drawn[] = []) => clone(node, {}, children),
    cloneNodeWithNewProps: (node: Drawn, props: object) => clone(node, props),
    // Tells the two arguments apart by type and not by position: the array is the children, the
    // other one the props.
    cloneNodeWithNewChildrenAndProps: (node: Drawn, ...rest: Loose[]) =>
      clone(node, rest.find((value) => !Array.isArray(value)) ?? {}, rest.find(Array.isArray) ?? []),
    createChildSet: () => json([]),
    appendChild: (parent: Drawn, child: Drawn) => {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: Drawn[], child: Drawn) => set.push(child),
    completeRoot(_root: number, set: Drawn[]) {
      drawn = [...set];
      for (const [node, parent] of all()) {
        // Text directly under the root has no parent and is reported as well.
        if (node.kind === 'RCTRawText' && !TEXT.includes(parent?.kind ?? '')) {
          complain(`A text lies outside of <Text>: ${node.props.text}`);
        }
      }
      // The short wait lets React finish the commit that called this before events reach the app.
      after(settle, 4);
    },
    registerEventHandler: (handler: unknown) => {
      dispatch = handler;
    },
    measure,
    measureInWindow: measure,
    measureLayout: (node: Drawn, _to: Drawn, _fail: () => void, tell: () => void) => measure(node, tell),
    getBoundingClientRect: (node: Drawn) => json([0, 0, ...Object.values(sizeOf(node))]),
    configureNextLayoutAnimation: (_config: object, done?: () => void) => done?.(),
    findShadowNodeByTag_DEPRECATED: () => null,
    sendAccessibilityEvent() {},
    setNativeProps() {},
    dispatchCommand() {},
    setIsJSResponder() {},
    compareDocumentPosition: () => 0,
    unstable_DefaultEventPriority: 32,
    unstable_DiscreteEventPriority: 2,
    unstable_ContinuousEventPriority: 8,
    unstable_IdleEventPriority: 268435456,
    unstable_getCurrentEventPriority: () => priority,
  };
  world.__nativeComponentRegistry__hasComponent = (name: string) => name !== 'DebuggingOverlay';

  const textOf = (node: Drawn): string => node.props.text ?? node.children.map(textOf).join('');
  // An explicit label wins, then the text of the visible nodes whose `nativeID` the node refers
  // to, one or several. If none of those is shown, the node's own text counts.
  function nameOf(node: Drawn): string {
    const { accessibilityLabel, accessibilityLabelledBy: label } = node.props;
    const labels = label ? [...all()].filter(([other]) => [label].flat().includes(other.props.nativeID)) : [];
    return accessibilityLabel ?? (labels.length > 0 ? labels.map(([other]) => textOf(other)).join('') : textOf(node));
  }
  return { size: SIZE, insets: INSETS, fire, nameOf, nodes: () => [...all()].map(([node]) => node) };
}
