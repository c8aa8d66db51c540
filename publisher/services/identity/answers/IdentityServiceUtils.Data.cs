using Quenza.Core.JsonUtil;
using Quenza.Core.Net;
using Quenza.Core.QLogger;

namespace Quenza.Qdk.Services.Identity;

/// <summary>Reads the data of answers that have no record of their own.</summary>
public static partial class IdentityServiceUtils
{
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

    /// <param name="isOdd">Whether it is worth a warning.</param>
    internal static void SkipUnknown(JsonReader reader, string key, string name, bool isOdd)
    {
        var (message, value) = ($"Unknown key '{{0}}' in parsing {name} with value '{{1}}'", LoggedBody.MaskMember(key, reader.ReadObject()));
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
