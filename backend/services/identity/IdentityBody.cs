namespace Backend;

/// <summary>The credentials with which a player signs in.</summary>
internal sealed record Login(string Type, string? Id = null, string? Secret = null);

/// <summary>The credentials that an installation of the game has received together with its account.</summary>
internal sealed record Install(string Id, string Secret);

/// <summary>The body of all identity requests. Each operation requires only some of the values.</summary>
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
