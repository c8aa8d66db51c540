namespace Backend;

/// <summary>With what somebody shows who he is.</summary>
internal sealed record Login(string Type, string? Id = null, string? Secret = null);

/// <summary>What one installation was given when it got its account.</summary>
internal sealed record Install(string Id, string Secret);

/// <summary>All that any identity request may hold; each operation asks for what it needs.</summary>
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
