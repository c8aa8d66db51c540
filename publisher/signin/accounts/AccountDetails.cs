using System.Collections.ObjectModel;
using Quenza.Core.ErrorHandling;
using Quenza.Core.JsonUtil;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication;

/// <summary>A player who is signed in, or was on this device. Its JSON holds secrets, its text does not.</summary>
public sealed class AccountDetails : IEquatable<AccountDetails>
{
    private static readonly JsonMapping<AccountDetails> Form = new JsonMapping<AccountDetails>("AccountDetails")
        .Custom(
            "install_credentials",
            static record => record.InstallCredentials?.ToJson(),
            static (record, reader) => record.InstallCredentials = InstallCredentials.Parse(reader))
        .Custom(
            "game_account",
            static record => record.GameAccount?.ToJson(),
            static (record, reader) => record.GameAccount = GameAccount.Parse(reader))
        .Custom("qis_token", static record => record.QisToken?.ToJson(), static (record, reader) => record.QisToken = QisToken.Parse(reader))
        .Custom(
            "user_account",
            static record => record.UserAccount?.ToJson(),
            static (record, reader) => record.UserAccount = UserAccount.Parse(reader))
        .Custom("sso_token", static record => record.SsoToken?.ToJson(), static (record, reader) => record.SsoToken = SsoToken.Parse(reader))
        .Custom(
            "metadata",
            static record => record.Metadata == null ? null : new JsonFragment(Json.Serialize(record.Metadata)),
            static (record, reader) => record.Metadata = new(reader.ReadDictionary() ?? []));

    public InstallCredentials? InstallCredentials { get; set; }

    public GameAccount? GameAccount { get; set; }

    public QisToken? QisToken { get; set; }

    /// <summary>None when nobody has attached a login that tells who he is.</summary>
    public UserAccount? UserAccount { get; set; }

    public SsoToken? SsoToken { get; set; }

    /// <summary>What the application keeps with the account.</summary>
    public ReadOnlyDictionary<string, object?>? Metadata { get; private set; }

    /// <summary>Whether only this installation knows the player.</summary>
    public bool IsAnonymous => GameAccount?.Logins is null or { Count: 0 } && UserAccount == null;

    /// <summary>A new account; what it lacks comes from the one before it.</summary>
    public static AccountDetails? From(AccountCreated? accountCreated, AccountDetails? accountExisting) =>
        !Preconditions.NotNull(accountCreated, "accountCreated") ? null : new AccountDetails
        {
            InstallCredentials = accountCreated!.InstallCredentials ?? accountExisting?.InstallCredentials ?? new InstallCredentials(0, ""),
            GameAccount = accountCreated.GameAccount,
            QisToken = IfAny(accountCreated.QisToken),
            UserAccount = accountCreated.UserAccount,
            SsoToken = accountCreated.SsoToken,
            Metadata = accountExisting == null ? ReadOnlyDictionary<string, object?>.Empty : accountExisting.Metadata,
        };

    /// <summary>The existing account after a change. An answer that does not name the account or its token leaves them.</summary>
    public static AccountDetails? From(AccountUpdated? accountUpdated, AccountDetails accountExisting) =>
        !Preconditions.NotNull(accountUpdated, "accountUpdated") ? null : new AccountDetails
        {
            InstallCredentials = accountExisting.InstallCredentials,
            GameAccount = accountUpdated!.GameAccount ?? accountExisting.GameAccount,
            QisToken = IfAny(accountUpdated.QisToken) ?? accountExisting.QisToken,
            UserAccount = accountUpdated.UserAccount,
            SsoToken = accountUpdated.SsoToken,
            Metadata = accountExisting.Metadata,
        };

    /// <summary>Somebody else's account, of which this installation knows nothing.</summary>
    public static AccountDetails? From(AccountImpersonated? accountImpersonated) =>
        !Preconditions.NotNull(accountImpersonated, "accountImpersonated") ? null : new AccountDetails
        {
            InstallCredentials = new InstallCredentials(0, ""),
            GameAccount = accountImpersonated!.GameAccount,
            QisToken = accountImpersonated.Token,
        };

    public static AccountDetails? Parse(JsonReader reader) => Form.Read(reader);

    /// <summary>Whether the token says which person is signed in.</summary>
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
            (GameAccount, UserAccount) = (accountInfo!.GameAccount, accountInfo.UserAccount);
        }
    }

    public void SetMetadata(IDictionary<string, object?>? metadata)
    {
        if (Preconditions.NotNull(metadata, "metadata"))
        {
            Metadata = new ReadOnlyDictionary<string, object?>(metadata!);
        }
    }

    public JsonFragment ToJson() => Form.Write(this);

    public override string ToString() => Form.Write(new AccountDetails
    {
        InstallCredentials = InstallCredentials == null ? null : InstallCredentials with { Secret = null },
        GameAccount = GameAccount,
        QisToken = QisToken == null ? null : new QisToken
        {
            IssuedAt = QisToken.IssuedAt,
            ExpiresAt = QisToken.ExpiresAt,
            AuthenticationContexts = QisToken.AuthenticationContexts,
        },
        UserAccount = UserAccount?.Siwa == null ? UserAccount : UserAccount with
        {
            Siwa = UserAccount.Siwa with { AccessToken = null, RefreshToken = null },
        },
        SsoToken = SsoToken == null ? null : new SsoToken { IssuedAt = SsoToken.IssuedAt, AuthenticationContexts = SsoToken.AuthenticationContexts },
        Metadata = Metadata,
    }).ToString();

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
        foreach (var part in (ReadOnlySpan<object?>)[GameAccount, QisToken, UserAccount, SsoToken])
        {
            hash = (hash * 397) ^ (part?.GetHashCode() ?? 0);
        }

        if (Metadata == null)
        {
            return hash * 397;
        }

        foreach (var (key, value) in Metadata.OrderBy(static pair => pair.Key, StringComparer.Ordinal))
        {
            hash = (hash * 397) ^ key.GetHashCode(StringComparison.Ordinal);
            hash = (hash * 397) ^ (value?.GetHashCode() ?? 0);
        }

        return hash;
    }

    /// <summary>A token without a text is none: nobody could go on with it.</summary>
    private static QisToken? IfAny(QisToken? token) => string.IsNullOrEmpty(token?.Token) ? null : token;
}
