namespace Backend;

/// <summary>The credentials of a player who signs in.</summary>
internal sealed record Login(string Type, string? Id = null, string? Secret = null);

/// <summary>The ID and secret of an installation of the game. They give access to the installation's account.</summary>
internal sealed record Install(string Id, string Secret);

/// <summary>The body of all requests to the identity service. Each operation uses only some of the values.</summary>
internal sealed record IdentityBody(
    Login? Login = null,
    Login? AuthLogin = null,
    Login? SecurityChallengeLogin = null,
    Login[]? ExternalLogins = null,
    Login[]? Logins = null,
    Install? InstallCredentials = null,
    string? LoginType = null,
    string? Context = null,
    string? Token = null,
    string? QisToken = null,
    string? PreAuthToken = null,
    string? Password = null,
    string? Email = null,
    string? AuthCode = null,
    string? CaptchaToken = null,
    string? Qid = null,
    long? GameAccountId = null,
    bool? MarketingOptIn = null,
    bool PartialFacebookMigrationEnabled = false,
    bool RequireEmailVerification = false);
