using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Identity;

/// <content>Reads response data that does not have its own class.</content>
public static partial class IdentityServiceUtils
{
    private static readonly JsonMapping<ResponseData> AuthCodeMapping = new JsonMapping<ResponseData>("RequestAuthCode response")
        .ReadOnlyText("method", static (data, method) => data.Method = StringToVerificationMethod(method));

    private static readonly JsonMapping<ResponseData> UserAccountMapping = new JsonMapping<ResponseData>("UserAccountExists")
        .ReadOnlyFlag("user_account_exists", static (data, exists) => data.Exists = exists);

    private static readonly JsonMapping<ResponseData> GameAccountMapping = new JsonMapping<ResponseData>("GameAccountExists response")
        .ReadOnlyFlag("game_account_exists", static (data, exists) => data.Exists = exists);

    internal static VerificationMethod ReadVerificationMethod(JsonReader? reader) =>
        AuthCodeMapping.Read(reader)?.Method ?? DefaultVerificationMethod;

    internal static bool ReadUserAccountExists(JsonReader? reader) => UserAccountMapping.Read(reader)?.Exists ?? false;

    internal static bool ReadGameAccountExists(JsonReader? reader) => GameAccountMapping.Read(reader)?.Exists ?? false;

    /// <summary>Reads the accounts for several logins. The response lists the accounts in the same order as the logins.</summary>
    internal static IReadOnlyDictionary<LoginCredentials, GameAccount?> ReadGameAccounts(
        JsonReader? reader, IReadOnlyList<LoginCredentials> logins)
    {
        var accounts = reader == null ? null : JsonReaderUtils.ParseList(reader, GameAccount.Parse);
        var accountsByLogin = new Dictionary<LoginCredentials, GameAccount?>();
        for (var i = 0; i < accounts?.Count; i++)
        {
            accountsByLogin[logins[i]] = accounts[i];
        }

        return accountsByLogin.AsReadOnly();
    }

    /// <summary>Skips an unknown member of a JSON object and logs its name and value, with secrets masked.</summary>
    /// <param name="isWarning">Whether to log the member as a warning instead of as information.</param>
    internal static void SkipUnknownMember(JsonReader reader, string key, string objectName, bool isWarning)
    {
        var message = $"Unknown key '{{0}}' in parsing {objectName} with value '{{1}}'";
        var value = BodyMasker.MaskMember(key, reader.ReadObject());
        if (isWarning)
        {
            Log<IdentityService>.Warn(message, key, value);
        }
        else
        {
            Log<IdentityService>.Info(message, key, value);
        }
    }

    /// <summary>Stores the data of simple responses, which do not have their own class.</summary>
    private sealed class ResponseData
    {
        public VerificationMethod? Method { get; set; }

        public bool Exists { get; set; }
    }
}
