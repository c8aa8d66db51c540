/*
 * Creates and fills the Java objects that configure the plug-in. A create method constructs the
 * object and wraps it in a handle, and the setters then call methods on that object.
 * CreateQadeContext joins the user, Pallix and mediator contexts into one object, while the client
 * options stay separate and are given to StartAdsRunner on their own. The values live in the Java
 * objects, and this class keeps no copy of them.
 */
using Outside;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <content>The plug-in objects that describe the player and the program.</content>
public static partial class NativeInterface
{
    /// <summary>
    /// Must end with a dot, because the class name is appended directly: "UserContext" becomes
    /// "com.quenza.sdk.mobileads.config.UserContext".
    /// </summary>
    private const string ContextPackage = "com.quenza.sdk.mobileads.config.";

    public static NativeHandle CreateUserContext() => CreateContextObject("UserContext");

    /// <summary>
    /// A null text is not filtered out; it is passed to the Java setter as null. The same holds for
    /// the other setters that use CallSetter.
    /// </summary>
    public static void SetAppNetworkUserId(NativeHandle user, string? text) => CallSetter(user, "setAppNetworkUserId", text);

    public static void SetPlayerId(NativeHandle user, string? text) => CallSetter(user, "setPlayerId", text);

    public static void SetQLiveId(NativeHandle user, string? text) => CallSetter(user, "setQLiveId", text);

    public static void SetQLiveToken(NativeHandle user, string? text) => CallSetter(user, "setQLiveToken", text);

    public static void SetFacebookId(NativeHandle user, string? text) => CallSetter(user, "setFacebookId", text);

    public static void SetFacebookToken(NativeHandle user, string? text) => CallSetter(user, "setFacebookToken", text);

    public static void SetKbxId(NativeHandle user, string? text) => CallSetter(user, "setKbxId", text);

    public static void SetKbxToken(NativeHandle user, string? text) => CallSetter(user, "setKbxToken", text);

    public static void SetUserAuthInfo(NativeHandle user, string? snId, string? snQid, string? snAuthToken) =>
        user.NativeObject?.Call("setUserAuthInfo", snId, snQid, snAuthToken);

    /// <summary>
    /// Calls a static function that takes the context as its first argument, whereas the methods
    /// for removal call the context object itself. The parameter is a C# type, so its key and value
    /// are passed separately.
    /// </summary>
    public static void AddCustomTargetingParameter(NativeHandle user, TargetingParameter parameter) =>
        CallStatic("addCustomTargetingParameterToUserContext", user.NativeObject, parameter.key, parameter.value);

    public static void RemoveCustomTargetingParameter(NativeHandle user, string key) =>
        CallSetter(user, "removeCustomTargetingParameter", key);

    public static void RemoveAllCustomTargetingParameters(NativeHandle user) =>
        user.NativeObject?.Call("removeAllCustomTargetingParameters");

    /// <summary>Does nothing, because the ad plug-in releases its context objects automatically on this platform.</summary>
    public static void DestroyUserContext(NativeHandle user)
    {
    }

    public static NativeHandle CreatePallixContext() => CreateContextObject("PallixContext");

    public static void AddAttributePallixContext(NativeHandle context, string key, string? value) =>
        context.NativeObject?.Call("addAttribute", key, value);

    public static void RemoveAttributePallixContext(NativeHandle context, string key) => CallSetter(context, "removeAttribute", key);

    /// <inheritdoc cref="DestroyUserContext"/>
    public static void DestroyPallixContext(NativeHandle context)
    {
    }

    /// <summary>
    /// The dictionary is serialized during this call, so changes made to it afterwards do not reach
    /// the Java object.
    /// </summary>
    public static NativeHandle CreateMediatorContext(string mediator, IDictionary<string, object?> contextDictionary) =>
        CreateContextObject("MediatorContext", mediator, Json.Serialize(contextDictionary));

    public static void ShouldCallSetUserConsentFalse(NativeHandle context, bool flag) =>
        CallSetter(context, "setShouldCallSetUserConsentFalse", flag);

    /// <summary>
    /// The constructor receives its arguments by position: user, Pallix, mediator. A missing
    /// context becomes a null argument and is not left out, so there are three arguments in every
    /// case.
    /// </summary>
    public static NativeHandle CreateQadeContext(
        UserContext? userContext, PallixContext? pallixContext, MediatorContext? mediatorContext) =>
        CreateContextObject(
            "QadeContext", userContext?.Handle.NativeObject, pallixContext?.Handle.NativeObject, mediatorContext?.Handle.NativeObject);

    /// <summary>
    /// The object is constructed without arguments, so a flag that is not set afterwards keeps the
    /// value the Java class gave it.
    /// </summary>
    public static NativeHandle CreateClientConfigOptions() => CreateContextObject("ClientConfigOptions");

    public static void SetDevelopmentModeEnabled(NativeHandle options, bool flag) => CallSetter(options, "setDevelopmentModeEnabled", flag);

    public static void SetStandInAdLoadEnabled(NativeHandle options, bool flag) => CallSetter(options, "setStandInAdLoadEnabled", flag);

    public static void SetContinueLoadingEnabled(NativeHandle options, bool flag) => CallSetter(options, "setContinueLoadingEnabled", flag);

    public static void SetNetworksTestModeEnabled(NativeHandle options, bool flag) =>
        CallSetter(options, "setNetworksTestModeEnabled", flag);

    /// <summary>
    /// Wrapping the new object in a NativeHandle also calls its hashCode method, on which the
    /// equality of handles is based.
    /// </summary>
    private static NativeHandle CreateContextObject(string className, params ReadOnlySpan<object?> arguments) =>
        new(PlatformServices.Java.GetClass(ContextPackage + className).CreateObject(arguments));

    /// <summary>
    /// Does nothing if the handle has no object. The value is typed as object so that texts and
    /// flags can share this helper.
    /// </summary>
    private static void CallSetter(NativeHandle target, string method, object? value) => target.NativeObject?.Call(method, value);
}
