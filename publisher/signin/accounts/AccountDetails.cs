using System.Collections.ObjectModel;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>The account of a player who is or was signed in on this device.</summary>
/// <remarks>The JSON contains secrets. <see cref="ToString"/> omits them.</remarks>
public sealed class AccountDetails : IEquatable<AccountDetails>
{
    // Multiplying by this prime number before adding each value makes the hash code depend on the order of the values.
    private const int HashMultiplier = 397;

    private static readonly JsonMapping<AccountDetails> Serializer = new JsonMapping<AccountDetails>("AccountDetails")
        .Custom(
            "install_credentials",
            static record => record.InstallCredentials?.ToJson(),
            static (record, reader) => record.InstallCredentials = InstallCredentials.Parse(reader))
        .Custom(
            "game_account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Custom(
            "qis_token", static record => record.QisToken?.ToJson(), static (record, reader) => record.QisToken = QisToken.Parse(reader))
        .Custom(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader))
        .Custom(
            "sso_token", static record => record.SsoToken?.ToJson(), static (record, reader) => record.SsoToken = SsoToken.Parse(reader))
        .Custom(
            "metadata",
            static record => record.Metadata == null ? null : new JsonFragment(Json.Serialize(record.Metadata)),
            static (record, reader) => record.Metadata = new(reader.ReadDictionary() ?? []));

    public InstallCredentials? InstallCredentials { get; set; }

    public GameAccount? GameAccount { get; set; }

    public QisToken? QisToken { get; set; }

    /// <summary>
    /// The user account. Null if the player has not attached a login that identifies them personally, such as an e-mail address.
    /// </summary>
    public UserAccount? UserAccount { get; set; }

    public SsoToken? SsoToken { get; set; }

    /// <summary>Custom data that the application stores with the account.</summary>
    public ReadOnlyDictionary<string, object?>? Metadata { get; private set; }

    /// <summary>Whether the account can only be reached from this installation, because no login is attached.</summary>
    public bool IsAnonymous => GameAccount?.Logins is null or { Count: 0 } && UserAccount == null;

    /// <summary>
    /// Creates the details of a new account from a server response. The metadata, and the install credentials if they are missing, are
    /// copied from <paramref name="accountExisting"/>.
    /// </summary>
    public static AccountDetails? From(AccountCreated? accountCreated, AccountDetails? accountExisting)
    {
        if (!Preconditions.NotNull(accountCreated, "accountCreated"))
        {
            return null;
        }

        return new AccountDetails
        {
            InstallCredentials = accountCreated!.InstallCredentials ?? accountExisting?.InstallCredentials ?? CreateEmptyCredentials(),
            GameAccount = accountCreated.GameAccount,
            QisToken = NullIfEmpty(accountCreated.QisToken),
            UserAccount = accountCreated.UserAccount,
            SsoToken = accountCreated.SsoToken,
            Metadata = accountExisting == null ? ReadOnlyDictionary<string, object?>.Empty : accountExisting.Metadata,
        };
    }

    /// <summary>
    /// Applies a server response to an account, and returns the result. Keeps the game account and its token if the response does not
    /// contain them.
    /// </summary>
    public static AccountDetails? From(AccountUpdated? accountUpdated, AccountDetails accountExisting)
    {
        if (!Preconditions.NotNull(accountUpdated, "accountUpdated"))
        {
            return null;
        }

        return new AccountDetails
        {
            InstallCredentials = accountExisting.InstallCredentials,
            GameAccount = accountUpdated!.GameAccount ?? accountExisting.GameAccount,
            QisToken = NullIfEmpty(accountUpdated.QisToken) ?? accountExisting.QisToken,
            UserAccount = accountUpdated.UserAccount,
            SsoToken = accountUpdated.SsoToken,
            Metadata = accountExisting.Metadata,
        };
    }

    /// <summary>Creates the details of an impersonated account, which has no install credentials.</summary>
    public static AccountDetails? From(AccountImpersonated? accountImpersonated)
    {
        if (!Preconditions.NotNull(accountImpersonated, "accountImpersonated"))
        {
            return null;
        }

        return new AccountDetails
        {
            InstallCredentials = CreateEmptyCredentials(),
            GameAccount = accountImpersonated!.GameAccount,
            QisToken = accountImpersonated.Token,
        };
    }

    public static AccountDetails? Parse(JsonReader reader) => Serializer.Read(reader);

    /// <summary>Returns whether the token was issued for a user account, and not just for a game account.</summary>
    public bool HasUserAccountAuthContext() => QisToken?.AuthenticationContexts?.Any(AuthenticationFlowUtils.IsUserAccountLevel) == true;

    public void UpdateToken(QisToken? token)
    {
        if (Preconditions.NotNull(token, "token"))
        {
            QisToken = token;
        }
    }

    public void UpdateAccountInfo(AccountInfo? accountInfo)
    {
        if (Preconditions.NotNull(accountInfo, "accountInfo"))
        {
            GameAccount = accountInfo!.GameAccount;
            UserAccount = accountInfo.UserAccount;
        }
    }

    public void SetMetadata(IDictionary<string, object?>? metadata)
    {
        if (Preconditions.NotNull(metadata, "metadata"))
        {
            Metadata = new ReadOnlyDictionary<string, object?>(metadata!);
        }
    }

    public JsonFragment ToJson() => Serializer.Write(this);

    public override string ToString()
    {
        var accountWithoutSecrets = new AccountDetails
        {
            InstallCredentials = InstallCredentials == null ? null : InstallCredentials with { Secret = null },
            GameAccount = GameAccount,
            QisToken = WithoutSecret(QisToken),
            UserAccount = WithoutSecrets(UserAccount),
            SsoToken = WithoutSecret(SsoToken),
            Metadata = Metadata,
        };
        return accountWithoutSecrets.ToJson().ToString();
    }

    public bool Equals(AccountDetails? other) =>
        ReferenceEquals(this, other)
        || (other != null
            && Equals(InstallCredentials, other.InstallCredentials)
            && Equals(GameAccount, other.GameAccount)
            && Equals(QisToken, other.QisToken)
            && Equals(UserAccount, other.UserAccount)
            && Equals(SsoToken, other.SsoToken)
            && CollectionsUtil.SameContents(Metadata, other.Metadata));

    public override bool Equals(object? obj) => Equals(obj as AccountDetails);

    public override int GetHashCode()
    {
        var hash = InstallCredentials?.GetHashCode() ?? 0;
        foreach (var value in (ReadOnlySpan<object?>)[GameAccount, QisToken, UserAccount, SsoToken])
        {
            hash = (hash * HashMultiplier) ^ (value?.GetHashCode() ?? 0);
        }

        if (Metadata == null)
        {
            return hash * HashMultiplier;
        }

        foreach (var (key, value) in Metadata.OrderBy(static pair => pair.Key, StringComparer.Ordinal))
        {
            hash = (hash * HashMultiplier) ^ key.GetHashCode(StringComparison.Ordinal);
            hash = (hash * HashMultiplier) ^ (value?.GetHashCode() ?? 0);
        }

        return hash;
    }

    private static InstallCredentials CreateEmptyCredentials() => new(identifier: 0, secret: "");

    /// <summary>Returns the token, or null if its text is empty. A token without text cannot be used.</summary>
    private static QisToken? NullIfEmpty(QisToken? token) => string.IsNullOrEmpty(token?.Token) ? null : token;

    private static QisToken? WithoutSecret(QisToken? token) => token == null ? null : new QisToken
    {
        IssuedAt = token.IssuedAt,
        ExpiresAt = token.ExpiresAt,
        AuthenticationContexts = token.AuthenticationContexts,
    };

    private static SsoToken? WithoutSecret(SsoToken? token) => token == null ? null : new SsoToken
    {
        IssuedAt = token.IssuedAt,
        AuthenticationContexts = token.AuthenticationContexts,
    };

    private static UserAccount? WithoutSecrets(UserAccount? account)
    {
        if (account?.Siwa == null)
        {
            return account;
        }

        return account with { Siwa = account.Siwa with { AccessToken = null, RefreshToken = null } };
    }
}
