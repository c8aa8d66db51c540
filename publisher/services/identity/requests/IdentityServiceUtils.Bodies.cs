using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <content>Creates request bodies. Members without a value are omitted, unless the service requires them.</content>
public static partial class IdentityServiceUtils
{
    /// <summary>Creates the request body that most operations use. Arguments that are null are omitted.</summary>
    public static JsonFragment RequestJson(
        LoginCredentials? loginCredentials = null,
        string? locale = null,
        bool? marketingOptIn = null,
        IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers = null,
        InstallCredentials? installCredentials = null,
        SecurityLoginCredentials? securityLoginCredentials = null,
        AuthContext? authContext = null,
        string? ssoTokenValue = null,
        IReadOnlyDictionary<string, string>? customAttributes = null) => CreateObject(
            ("login", loginCredentials?.ToJson()),
            ("security_challenge_login", securityLoginCredentials?.ToJson()),
            ("locale", locale),
            ("marketing_opt_in", marketingOptIn),
            ("adv_metadata", advertisementIdentifiers == null ? null : ToJson(advertisementIdentifiers)),
            ("install_credentials", installCredentials?.ToJson()),
            ("context", authContext is { } context ? AuthContextToString(context) : null),
            ("sso_token", ssoTokenValue),
            ("custom_attributes", customAttributes == null ? null : ToJson(customAttributes)));

    /// <summary>Creates the request body for exchanging a token for a new one.</summary>
    public static JsonFragment RequestJson(
        InstallCredentials? installCredentials,
        string? tokenValue,
        SecurityLoginCredentials? securityLoginCredentials,
        string? ssoTokenValue,
        IReadOnlyDictionary<string, string>? customAttributes) => CreateObject(
            ("install_credentials", installCredentials?.ToJson()),
            ("security_challenge_login", securityLoginCredentials?.ToJson()),
            ("sso_token", ssoTokenValue),
            ("token", NullableText(tokenValue)),
            ("custom_attributes", customAttributes == null ? null : ToJson(customAttributes)));

    public static JsonFragment RequestMigrateJson(
        LoginCredentials? loginCredentials,
        string? locale,
        IReadOnlyList<LoginCredentials>? externalLogins,
        bool partialFacebookMigrationEnabled,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => CreateObject(
            ("auth_login", loginCredentials?.ToJson()),
            ("locale", locale),
            ("external_logins", externalLogins == null ? null : ToJson(externalLogins)),
            ("partial_facebook_migration_enabled", partialFacebookMigrationEnabled),
            ("security_challenge_login", securityLoginCredentials?.ToJson()),
            ("custom_attributes", customAttributes == null ? null : ToJson(customAttributes)));

    public static JsonFragment RequestRecoverAndMigrateJson(
        LoginCredentials? loginCredentials,
        string? locale,
        SecurityLoginCredentials? securityLoginCredentials,
        IReadOnlyDictionary<string, string>? customAttributes) => CreateObject(
            ("login", loginCredentials?.ToJson()),
            ("locale", locale),
            ("security_challenge_login", securityLoginCredentials?.ToJson()),
            ("custom_attributes", customAttributes == null ? null : ToJson(customAttributes)));

    public static JsonFragment RequestRollbackJson(string? qisToken, string? password) =>
        CreateObject(("token", NullableText(qisToken)), ("password", NullableText(password)));

    public static JsonFragment RequestGameAccountsJson(IEnumerable<LoginCredentials> loginCredentials) => CreateObject(
        ("logins", CreateArray(
            loginCredentials,
            static login => CreateObject(("type", login.Type.ToServiceString()), ("id", NullableText(login.Identifier))))));

    public static JsonFragment RequestWebAuthJson(
        string? preAuthTokenValue,
        string? qisTokenValue,
        LoginCredentials? platformLogin,
        LoginCredentials? sessionCredentials,
        string? ssoTokenValue,
        string? locale) => CreateObject(
            ("pre_auth_token", preAuthTokenValue),
            ("login", sessionCredentials?.ToJson()),
            ("qis_token", qisTokenValue),
            ("platform_login", platformLogin?.ToJson()),
            ("sso_token", ssoTokenValue),
            ("locale", locale));

    public static JsonFragment RequestEmailAuthJson(
        string? email, string? authCode, string? locale, string? captchaToken, AuthContext? authContext,
        bool requireVerification) => CreateObject(
            ("email", email),
            ("auth_code", authCode),
            ("locale", locale),
            ("captcha_token", captchaToken),
            ("context", authContext is { } context ? AuthContextToString(context) : null),
            ("require_email_verification", requireVerification ? true : null));

    public static JsonFragment RequestAttributeEmailJson(long gameAccountId, string? email, string? locale) => CreateObject(
        ("game_account_id", gameAccountId),
        ("email", string.IsNullOrEmpty(email) ? null : email),
        ("locale", locale));

    /// <summary>Creates the request body for removing a login. The body is empty if the service does not know the login method.</summary>
    public static JsonFragment RequestDetachLoginJson(
        AuthenticationMethod authMethod, InstallCredentials? installCredentials, string? locale)
    {
        var loginType = FindServiceName(LoginTypes, authMethod);
        if (loginType == null)
        {
            return CreateObject();
        }

        return CreateObject(("login_type", loginType), ("install_credentials", installCredentials?.ToJson()), ("locale", locale));
    }

    public static JsonFragment RequestInvalidateJson(InstallCredentials? installCredentials, string? locale) =>
        CreateObject(("install_credentials", installCredentials?.ToJson()), ("locale", locale));

    public static JsonFragment RequestImpersonateJson(string? appId, Pid playerId) =>
        CreateObject(("app_id", NullableText(appId)), ("qid", StringUtil.ToStringInvariant(playerId.Value)));

    public static JsonFragment ToJson(IReadOnlyDictionary<AdvertisementIdentitifer, string>? advertisementIdentifiers) =>
        CreateArray(
            advertisementIdentifiers,
            static identifier => CreateObject(("type", identifier.Key.ToServiceString()), ("id", NullableText(identifier.Value))));

    public static JsonFragment ToJson(IReadOnlyDictionary<string, string>? customAttributes) => customAttributes == null
        ? NullableText(null)
        : CreateObject([.. customAttributes.Select(static attribute => (attribute.Key, (object?)NullableText(attribute.Value)))]);

    public static JsonFragment ToJson(IReadOnlyList<LoginCredentials>? externalLogins) =>
        CreateArray(
            externalLogins, static login => CreateObject(("type", login.Type.ToServiceString()), ("secret", NullableText(login.Secret))));

    /// <summary>Returns a string as JSON. Null becomes a JSON null, which is written instead of being omitted.</summary>
    internal static JsonFragment NullableText(string? text)
    {
        var json = new JsonFragment();
        json.Write(text);
        return json;
    }

    /// <summary>
    /// Creates a JSON object from strings, booleans, long integers and nested JSON. Members with any other value, such as null, are
    /// omitted.
    /// </summary>
    private static JsonFragment CreateObject(params ReadOnlySpan<(string Key, object? Value)> members)
    {
        var json = new JsonFragment();
        json.ObjectBegin();
        foreach (var (key, value) in members)
        {
            switch (value)
            {
                case string text:
                    json.Put(key, text);
                    break;
                case bool flag:
                    json.Put(key, flag);
                    break;
                case long number:
                    json.Put(key, number);
                    break;
                case JsonFragment nestedJson:
                    json.Put(key, nestedJson);
                    break;
            }
        }

        json.ObjectEnd();
        return json;
    }

    /// <summary>Creates a JSON array, or JSON null if <paramref name="elements"/> is null.</summary>
    private static JsonFragment CreateArray<T>(IEnumerable<T>? elements, Func<T, JsonFragment> writeElement)
    {
        if (elements == null)
        {
            return NullableText(null);
        }

        var json = new JsonFragment();
        json.ArrayBegin();
        foreach (var element in elements)
        {
            json.Write(writeElement(element));
        }

        json.ArrayEnd();
        return json;
    }
}
