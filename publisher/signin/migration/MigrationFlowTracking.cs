using Quenza.Core.ErrorHandling;
using Quenza.Core.QLogger;
using Quenza.Qdk.Durezazi.Duvaz;

namespace Quenza.Authentication.Impl;

/// <summary>Uses the publisher's tracking service to log an event for each step of an account migration.</summary>
public sealed class MigrationFlowTracking(TrackServiceBase? trackService) : MigrationFlowTrackingBase
{
    public const string CounterMigrate = "qis_migration";
    private const string UnknownStep = "-3";

    private static readonly TrackingNames<TrackMigrateState> StateNames = new(
        "unknown_migrate_state_choice", "assign", "login", "migrate", "roll_back");

    private static readonly TrackingNames<TrackMigrateInfo> InfoNames = new(
        "unknown_migrate_info_choice", "draft_5", "initiate", "fail", "fall_back", "success", "qis", "");

    private static readonly TrackingNames<TrackMigrateSource> SourceNames = new(
        "unknown_migrate_source_choice", "anon", "fb", "new_install", "");

    private static readonly TrackingNames<TrackMigrateAction> ActionNames = new(
        "unknown_migrate_action_choice", "view", "click", "success", "fail");

    private readonly TrackServiceBase? _trackService = Preconditions.NotNull(trackService, "trackService") ? trackService : null;
    private int _sessionCounter = 1;

    public override void MigrationStep(TrackMigrateState state, TrackMigrateInfo info, TrackMigrateSource source, string? contextOrError) =>
        LogCount(new Taxonomy(StateNames[state], InfoNames[info], SourceNames[source], contextOrError, GetStepNumber(state, info)));

    public override void MigrationStep(TrackMigrateAction action, string? contextOrError) =>
        LogCount(new Taxonomy("facebook_auth", "reconnect", ActionNames[action], contextOrError, GetStepNumber(action)));

    /// <summary>Returns the step number to log for an event in a stage of the migration.</summary>
    private static string GetStepNumber(TrackMigrateState state, TrackMigrateInfo info)
    {
        var step = (state, info) switch
        {
            (TrackMigrateState.Assign, _) or (TrackMigrateState.Login, TrackMigrateInfo.Draft5) => "1",

            // An account that has already been migrated needs no number.
            (TrackMigrateState.Login, TrackMigrateInfo.Qis) => "",
            (TrackMigrateState.Migrate, TrackMigrateInfo.Initiate) => "2",
            (TrackMigrateState.Migrate, TrackMigrateInfo.Fail or TrackMigrateInfo.Success) => "3",
            (TrackMigrateState.Migrate, TrackMigrateInfo.Fallback) => "4",
            (TrackMigrateState.Rollback, _) => "5",
            _ => null,
        };
        if (step != null)
        {
            return step;
        }

        if (state is TrackMigrateState.Login or TrackMigrateState.Migrate)
        {
            Log<MigrationFlowTracking>.Error("Unexpected TrackMigrateInfo: {0} {1}", state, info);
        }
        else
        {
            Log<MigrationFlowTracking>.Error("Unexpected TrackMigrateState: {0}", state);
        }

        return UnknownStep;
    }

    /// <summary>Returns the step number to log for an action in the dialog that asks the player to connect to Facebook again.</summary>
    private static string GetStepNumber(TrackMigrateAction action)
    {
        switch (action)
        {
            case TrackMigrateAction.View:
                return "1";
            case TrackMigrateAction.Click:
                return "2";
            case TrackMigrateAction.Success or TrackMigrateAction.Fail:
                return "3";
            default:
                Log<MigrationFlowTracking>.Error("Unexpected TrackMigrateAction: {0}", action);
                return UnknownStep;
        }
    }

    private void LogCount(Taxonomy taxonomy) => _trackService?.LogCount(CounterMigrate, _sessionCounter++, taxonomy);
}
