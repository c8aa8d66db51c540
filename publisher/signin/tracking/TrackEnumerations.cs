namespace Quenza.Authentication;

/// <summary>Where in the funnel of signing in a player is.</summary>
public enum TrackFlowState
{
    Refresh = 0,
    Connect = 1,
    ConnectFrictionless = 2,
    CreateConfirm = 3,
    FrictionlessChoice = 4,
    Create = 5,
    RecoverWithCredentials = 6,
    AccountRecovery = 7,
    AccountAttach = 8,
    Logout = 9,
    Verify = 10,
    AttributionComplete = 11,
}

/// <summary>What happened there.</summary>
public enum TrackPromptAction
{
    View = 0,
    Cancel = 1,
    Submit = 2,
    Success = 3,
    Fail = 4,
    Resend = 5,
    Confirm = 6,
    Update = 7,
}

/// <summary>What a code is asked for.</summary>
public enum TrackAuthCodeReason
{
    OptionalVerification = 0,
    LoginExisting = 1,
    SecurityChallenge = 2,
    UpdateEmail = 3,
    VerificationRequired = 4,
    EmailAttribution = 5,
}

/// <summary>What a link was sent for.</summary>
public enum TrackEmailLinkReason
{
    OptionalVerification = 0,
    ManualVerification = 1,
}

/// <summary>The two kinds of accounts.</summary>
public enum TrackQisAccount
{
    GameAccount = 0,
    UserAccount = 1,
}

/// <summary>From where a player came to signing in.</summary>
public enum TrackAuthenticationPromptSource
{
    TitleScreen = 0,
    SettingsPage = 1,
    FriendsList = 2,
    Inbox = 3,
    Interstitial = 4,
    LevelLeaderboard = 5,
    Ftue = 6,
    Reauthentication = 7,
}

/// <summary>What a player changes about his account.</summary>
public enum TrackSettingsAction
{
    Logout = 0,
    FacebookDisconnect = 1,
    EmailVerify = 2,
    EmailUpdate = 3,
    PasswordChange = 4,
    EmailAttribute = 5,
    SteamDetach = 6,
}
