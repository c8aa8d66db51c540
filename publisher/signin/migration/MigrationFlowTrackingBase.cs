namespace Quenza.Authentication;

/// <summary>The stage of an account migration, as logged in analytics events.</summary>
public enum TrackMigrateState
{
    Assign = 0,
    Login = 1,
    Migrate = 2,
    Rollback = 3,
}

/// <summary>The event that occurred in a stage of an account migration.</summary>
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

/// <summary>The type of account being migrated.</summary>
public enum TrackMigrateSource
{
    Anon = 0,
    Fb = 1,
    Install = 2,
    None = 3,
}

/// <summary>The player's action when asked to connect to Facebook again.</summary>
public enum TrackMigrateAction
{
    View = 0,
    Click = 1,
    Success = 2,
    Fail = 3,
}

/// <summary>Logs an analytics event for each step of an account migration.</summary>
public abstract class MigrationFlowTrackingBase
{
    public abstract void MigrationStep(TrackMigrateState state, TrackMigrateInfo info, TrackMigrateSource source, string? contextOrError);

    public abstract void MigrationStep(TrackMigrateAction action, string? contextOrError);
}
