using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Reads the data of answers that have no record of their own.</summary>
public static partial class IdentityServiceUtils
{
    private static readonly TimeSpan ImpersonationTime = TimeSpan.FromHours(2);

    private static readonly RecordForm<Facts> AuthCodeForm = new RecordForm<Facts>("RequestAuthCode response")
        .ReadOnlyText("method", static (facts, method) => facts.Method = StringToVerificationMethod(method));

    private static readonly RecordForm<Facts> UserAccountForm = new RecordForm<Facts>("UserAccountExists")
        .ReadOnlyFlag("user_account_exists", static (facts, exists) => facts.Exists = exists);

    private static readonly RecordForm<Facts> GameAccountForm = new RecordForm<Facts>("GameAccountExists response")
        .ReadOnlyFlag("game_account_exists", static (facts, exists) => facts.Exists = exists);

    internal static VerificationMethod ReadVerificationMethod(JsonReader? reader) => AuthCodeForm.Read(reader)?.Method ?? DefaultVerificationMethod;

    internal static bool ReadUserAccountExists(JsonReader? reader) => UserAccountForm.Read(reader)?.Exists ?? false;

    internal static bool ReadGameAccountExists(JsonReader? reader) => GameAccountForm.Read(reader)?.Exists ?? false;

    /// <summary>The accounts of logins, which the answer gives in the order in which it was asked for them.</summary>
    internal static IReadOnlyDictionary<LoginCredentials, GameAccount?> ReadGameAccounts(JsonReader? reader, IReadOnlyList<LoginCredentials> logins)
    {
        var accounts = reader == null ? null : JsonReaderUtils.ParseList(reader, GameAccount.Parse);
        var found = new Dictionary<LoginCredentials, GameAccount?>();
        for (var i = 0; i < accounts?.Count; i++)
        {
            found[logins[i]] = accounts[i];
        }

        return found.AsReadOnly();
    }

    internal static AccountImpersonated? ReadImpersonated(JsonReader? reader)
    {
        if (reader == null)
        {
            return null;
        }

        var data = reader.ReadDictionary() ?? throw new InvalidDataException("The answer holds no account.");
        var (account, token) = (CollectionsUtil.GetDictionaryOrDefault(data, "account"), CollectionsUtil.GetDictionaryOrDefault(data, "token"));
        var expiresAt = TimeUtil.TimestampToDateTime(CollectionsUtil.GetLong(token, "expires_at", 0));
        return new AccountImpersonated(
            new GameAccount(
                true,
                CollectionsUtil.GetInt(account, "app_id", 0),
                null,
                new Pid(CollectionsUtil.GetString(account, "id", "0")),
                false,
                AccountType.SingleType),
            new QisToken(
                CollectionsUtil.GetString(token, "token", ""), expiresAt - ImpersonationTime, expiresAt, new HashSet<AuthenticationMethod>()));
    }

    /// <param name="isOdd">Whether it is worth a warning.</param>
    internal static void SkipUnknown(JsonReader reader, string key, string name, bool isOdd)
    {
        var (message, value) = ($"Unknown key '{{0}}' in parsing {name} with value '{{1}}'", LoggedBody.Member(key, reader.ReadObject()));
        if (isOdd)
        {
            Log<IdentityService>.Warn(message, key, value);
        }
        else
        {
            Log<IdentityService>.Info(message, key, value);
        }
    }

    /// <summary>What such answers tell.</summary>
    private sealed class Facts
    {
        public VerificationMethod? Method { get; set; }

        public bool Exists { get; set; }
    }
}
