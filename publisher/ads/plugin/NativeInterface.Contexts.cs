using Outside;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads;

/// <content>The objects that tell the plug-in about player and program.</content>
public static partial class NativeInterface
{
    private const string Contexts = "com.quenza.sdk.mobileads.config.";

    public static NativeHandle CreateUserContext() => New("UserContext");

    public static void SetAppNetworkUserId(NativeHandle user, string? text) => Set(user, "setAppNetworkUserId", text);

    public static void SetPlayerId(NativeHandle user, string? text) => Set(user, "setPlayerId", text);

    public static void SetQLiveId(NativeHandle user, string? text) => Set(user, "setQLiveId", text);

    public static void SetQLiveToken(NativeHandle user, string? text) => Set(user, "setQLiveToken", text);

    public static void SetFacebookId(NativeHandle user, string? text) => Set(user, "setFacebookId", text);

    public static void SetFacebookToken(NativeHandle user, string? text) => Set(user, "setFacebookToken", text);

    public static void SetKbxId(NativeHandle user, string? text) => Set(user, "setKbxId", text);

    public static void SetKbxToken(NativeHandle user, string? text) => Set(user, "setKbxToken", text);

    public static void SetUserAuthInfo(NativeHandle user, string? snId, string? snQid, string? snAuthToken) =>
        user.NativeObject?.Call("setUserAuthInfo", snId, snQid, snAuthToken);

    public static void AddCustomTargetingParameter(NativeHandle user, TargetingParameter parameter) =>
        CallStatic("addCustomTargetingParameterToUserContext", user.NativeObject, parameter.key, parameter.value);

    public static void RemoveCustomTargetingParameter(NativeHandle user, string key) => Set(user, "removeCustomTargetingParameter", key);

    public static void RemoveAllCustomTargetingParameters(NativeHandle user) => user.NativeObject?.Call("removeAllCustomTargetingParameters");

    /// <summary>For owners that end what they have made. The plug-in of this platform does that by itself.</summary>
    public static void DestroyUserContext(NativeHandle user)
    {
    }

    public static NativeHandle CreatePallixContext() => New("PallixContext");

    public static void AddAttributePallixContext(NativeHandle context, string key, string? value) => context.NativeObject?.Call("addAttribute", key, value);

    public static void RemoveAttributePallixContext(NativeHandle context, string key) => Set(context, "removeAttribute", key);

    /// <inheritdoc cref="DestroyUserContext"/>
    public static void DestroyPallixContext(NativeHandle context)
    {
    }

    public static NativeHandle CreateMediatorContext(string mediator, IDictionary<string, object?> contextDictionary) =>
        New("MediatorContext", mediator, Json.Serialize(contextDictionary));

    public static void ShouldCallSetUserConsentFalse(NativeHandle context, bool flag) => Set(context, "setShouldCallSetUserConsentFalse", flag);

    public static NativeHandle CreateQadeContext(UserContext? userContext, PallixContext? pallixContext, MediatorContext? mediatorContext) => New(
        "QadeContext", userContext?.Handle.NativeObject, pallixContext?.Handle.NativeObject, mediatorContext?.Handle.NativeObject);

    public static NativeHandle CreateClientConfigOptions() => New("ClientConfigOptions");

    public static void SetDevelopmentModeEnabled(NativeHandle options, bool flag) => Set(options, "setDevelopmentModeEnabled", flag);

    public static void SetStandInAdLoadEnabled(NativeHandle options, bool flag) => Set(options, "setStandInAdLoadEnabled", flag);

    public static void SetContinueLoadingEnabled(NativeHandle options, bool flag) => Set(options, "setContinueLoadingEnabled", flag);

    public static void SetNetworksTestModeEnabled(NativeHandle options, bool flag) => Set(options, "setNetworksTestModeEnabled", flag);

    private static NativeHandle New(string name, params ReadOnlySpan<object?> arguments) => new(PlatformServices.Java.Bind(Contexts + name).New(arguments));

    private static void Set(NativeHandle target, string method, object? value) => target.NativeObject?.Call(method, value);
}
