// What macOS says about our notices: getSettings() and requestPermission(), each answering with a promise.
#include <node_api.h>
#import <UserNotifications/UserNotifications.h>

namespace {

struct Answer {
  napi_deferred deferred;
  const char *authorization;
  bool alerts;
  bool sounds;
};

const char *nameOf(UNAuthorizationStatus status) {
  switch (status) {
    case UNAuthorizationStatusAuthorized: return "authorized";
    case UNAuthorizationStatusDenied: return "denied";
    case UNAuthorizationStatusNotDetermined: return "not-determined";
    case UNAuthorizationStatusProvisional: return "provisional";
    default: return "unknown";
  }
}

// macOS answers on a thread of its own; only this function, on the thread of the shell, may touch its values.
void settle(napi_env env, napi_value, void *, void *data) {
  Answer *answer = static_cast<Answer *>(data);
  if (env) {
    napi_value settings, authorization, alerts, sounds;
    napi_create_object(env, &settings);
    napi_create_string_utf8(env, answer->authorization, NAPI_AUTO_LENGTH, &authorization);
    napi_get_boolean(env, answer->alerts, &alerts);
    napi_get_boolean(env, answer->sounds, &sounds);
    napi_set_named_property(env, settings, "authorization", authorization);
    napi_set_named_property(env, settings, "alerts", alerts);
    napi_set_named_property(env, settings, "sounds", sounds);
    napi_resolve_deferred(env, answer->deferred, settings);
  }
  delete answer;
}

void readSettings(napi_threadsafe_function done, Answer *answer) {
  [[UNUserNotificationCenter currentNotificationCenter]
      getNotificationSettingsWithCompletionHandler:^(UNNotificationSettings *settings) {
        answer->authorization = nameOf(settings.authorizationStatus);
        answer->alerts = settings.alertSetting == UNNotificationSettingEnabled &&
                         settings.alertStyle != UNAlertStyleNone;
        answer->sounds = settings.soundSetting == UNNotificationSettingEnabled;
        // Once Talvek quits, `done` may no longer be touched.
        if (napi_call_threadsafe_function(done, answer, napi_tsfn_blocking) == napi_ok)
          napi_release_threadsafe_function(done, napi_tsfn_release);
        else
          delete answer;
      }];
}

napi_value promise(napi_env env, Answer *answer, napi_threadsafe_function *done) {
  napi_value result, name;
  napi_create_promise(env, &answer->deferred, &result);
  napi_create_string_utf8(env, "notification-permissions", NAPI_AUTO_LENGTH, &name);
  napi_create_threadsafe_function(env, nullptr, nullptr, name, 0, 1, nullptr, nullptr, nullptr, settle, done);
  return result;
}

napi_value getSettings(napi_env env, napi_callback_info) {
  Answer *answer = new Answer{};
  napi_threadsafe_function done;
  napi_value result = promise(env, answer, &done);
  readSettings(done, answer);
  return result;
}

napi_value requestPermission(napi_env env, napi_callback_info) {
  Answer *answer = new Answer{};
  napi_threadsafe_function done;
  napi_value result = promise(env, answer, &done);
  UNAuthorizationOptions options =
      UNAuthorizationOptionAlert | UNAuthorizationOptionSound | UNAuthorizationOptionBadge;
  [[UNUserNotificationCenter currentNotificationCenter]
      requestAuthorizationWithOptions:options
                    completionHandler:^(BOOL, NSError *) { readSettings(done, answer); }];
  return result;
}

}  // namespace

NAPI_MODULE_INIT() {
  // Outside of an application bundle, as in development, macOS ends a process that asks for notices.
  if (![[NSBundle mainBundle] bundleIdentifier]) {
    napi_throw_error(env, nullptr, "no application bundle");
    return exports;
  }
  napi_value function;
  napi_create_function(env, "getSettings", NAPI_AUTO_LENGTH, getSettings, nullptr, &function);
  napi_set_named_property(env, exports, "getSettings", function);
  napi_create_function(env, "requestPermission", NAPI_AUTO_LENGTH, requestPermission, nullptr, &function);
  napi_set_named_property(env, exports, "requestPermission", function);
  return exports;
}
