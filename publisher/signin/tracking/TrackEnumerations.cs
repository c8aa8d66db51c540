namespace Quenza.Authentication;

/// <summary>The stage of the sign-in funnel.</summary>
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

/// <summary>The event that occurred in a stage of the sign-in funnel.</summary>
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

/// <summary>The reason why the player is asked for a code.</summary>
public enum TrackAuthCodeReason
{
    OptionalVerification = 0,
    LoginExisting = 1,
    SecurityChallenge = 2,
    UpdateEmail = 3,
    VerificationRequired = 4,
    EmailAttribution = 5,
}

/// <summary>The reason why a verification link was sent.</summary>
public enum TrackEmailLinkReason
{
    OptionalVerification = 0,
    ManualVerification = 1,
}

/// <summary>The kind of account that a step in the sign-in funnel refers to.</summary>
public enum TrackQisAccount
{
    GameAccount = 0,
    UserAccount = 1,
}

/// <summary>The place in the game where the player opened the sign-in prompt.</summary>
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

/// <summary>The account setting being changed by the player.</summary>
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
