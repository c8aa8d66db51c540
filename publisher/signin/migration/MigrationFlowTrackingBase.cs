namespace Quenza.Authentication;

/// <summary>Where in a migration a player is.</summary>
public enum TrackMigrateState
{
    Assign = 0,
    Login = 1,
    Migrate = 2,
    Rollback = 3,
}

/// <summary>What happened there.</summary>
public enum TrackMigrateInfo
{
    Draft5 = 0,
    Initiate = 1,
    Fail = 2,
    Fallback = 3,
    Success = 4,
    Qis = 5,
    None = 6,
}

/// <summary>With which account the player came.</summary>
public enum TrackMigrateSource
{
    Anon = 0,
    Fb = 1,
    Install = 2,
    None = 3,
}

/// <summary>What a player did when he was asked to connect again.</summary>
public enum TrackMigrateAction
{
    View = 0,
    Click = 1,
    Success = 2,
    Fail = 3,
}

/// <summary>Counts how players fare on the way from an older login.</summary>
public abstract class MigrationFlowTrackingBase
{
    public abstract void MigrationStep(TrackMigrateState state, TrackMigrateInfo info, TrackMigrateSource source, string? contextOrError);

    public abstract void MigrationStep(TrackMigrateAction action, string? contextOrError);
}
