// Puts a window of the application at an exact frame, also over the menu bar and the notch. An
// island stays there while the user switches workspaces.

#import <AppKit/AppKit.h>
#import <objc/runtime.h>

#include <math.h>
#include <node_api.h>

/// A window has at most one of these behaviours.
static const NSWindowCollectionBehavior PARTICIPATION = NSWindowCollectionBehaviorManaged |
    NSWindowCollectionBehaviorTransient | NSWindowCollectionBehaviorStationary;

// Keys under which values are attached to a window or its class. Only their addresses count.
static char isIslandKey;
static char participationKey;
static char isFreedKey;

typedef NSRect (*Constrain)(NSWindow *, SEL, NSRect, NSScreen *);

/// A method of the window's class keeps it below the menu bar. Electron's windows can't get another
/// class, since Electron keeps state in them, so this method is replaced by one that lets islands
/// pass.
static void freeIslands(Class class) {
  if (objc_getAssociatedObject(class, &isFreedKey)) return;
  SEL selector = @selector(constrainFrameRect:toScreen:);
  Method method = class_getInstanceMethod(class, selector);
  Constrain constrain = (Constrain)method_getImplementation(method);
  IMP replacement = imp_implementationWithBlock(^(NSWindow *window, NSRect frame, NSScreen *screen) {
    BOOL isIsland = [objc_getAssociatedObject(window, &isIslandKey) boolValue];
    return isIsland ? frame : constrain(window, selector, frame, screen);
  });
  class_replaceMethod(class, selector, replacement, method_getTypeEncoding(method));
  objc_setAssociatedObject(class, &isFreedKey, @(YES), OBJC_ASSOCIATION_RETAIN);
}

/// Makes a window an island, or restores how it behaved on a change of workspaces before.
static void setIsland(NSWindow *window, BOOL isIsland) {
  objc_setAssociatedObject(window, &isIslandKey, @(isIsland), OBJC_ASSOCIATION_RETAIN);
  NSWindowCollectionBehavior behavior = window.collectionBehavior;
  NSNumber *earlier = objc_getAssociatedObject(window, &participationKey);
  NSWindowCollectionBehavior participation;
  if (isIsland) {
    if (!earlier) earlier = @(behavior & PARTICIPATION);
    participation = NSWindowCollectionBehaviorStationary;
  } else {
    if (!earlier) return;
    participation = earlier.unsignedIntegerValue;
    earlier = nil;
  }
  window.collectionBehavior = (behavior & ~PARTICIPATION) | participation;
  objc_setAssociatedObject(window, &participationKey, earlier, OBJC_ASSOCIATION_RETAIN);
}

/// Electron measures from the top left corner of the first screen, AppKit from the bottom left one.
static double getDesktopTop(void) {
  return NSMaxY(NSScreen.screens.firstObject.frame);
}

static napi_value setBounds(napi_env env, napi_callback_info info) {
  size_t count = 6;
  napi_value arguments[6];
  void *handle = NULL;
  size_t length = 0;
  napi_get_cb_info(env, info, &count, arguments, NULL, NULL);
  bool isHandle = false;
  if (count == 5 || count == 6) napi_is_buffer(env, arguments[0], &isHandle);
  if (isHandle) napi_get_buffer_info(env, arguments[0], &handle, &length);
  if (length != sizeof(NSView *)) {
    napi_throw_type_error(env, NULL, "Expected a native window handle and four coordinates");
    return NULL;
  }

  double bounds[4];
  for (int side = 0; side < 4; side++) {
    napi_status status = napi_get_value_double(env, arguments[side + 1], &bounds[side]);
    if (status == napi_ok && isfinite(bounds[side])) continue;
    napi_throw_type_error(env, NULL, "Invalid window bounds");
    return NULL;
  }
  double x = bounds[0], y = bounds[1], width = bounds[2], height = bounds[3];

  NSWindow *window = NSThread.isMainThread ? (*(NSView **)handle).window : nil;
  if (!window || width <= 0 || height <= 0) {
    napi_throw_error(env, NULL, "Window placement requires a live window on the main thread");
    return NULL;
  }

  bool isIsland = true;
  if (count == 6) napi_get_value_bool(env, arguments[5], &isIsland);
  freeIslands(window.class);
  setIsland(window, isIsland);
  NSRect frame = NSMakeRect(x, getDesktopTop() - y - height, width, height);
  if (!NSEqualRects(window.frame, frame)) [window setFrame:frame display:YES];

  napi_value top;
  napi_create_double(env, getDesktopTop() - NSMaxY(window.frame), &top);
  return top;
}

NAPI_MODULE_INIT() {
  napi_value function;
  napi_create_function(env, "setBounds", NAPI_AUTO_LENGTH, setBounds, NULL, &function);
  napi_set_named_property(env, exports, "setBounds", function);
  return exports;
}
