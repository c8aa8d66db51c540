using System.Runtime.CompilerServices;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Shared code of the methods that log track calls.</content>
public partial class BatchedTrackService
{
    private static readonly Task<Result> ServiceDisposedTask = CreateError(TrackCallDroppedCause.ServiceDisposed, IsDisposed);
    private static readonly Task<Result> PreconditionFailedTask =
        CreateError(TrackCallDroppedCause.PreconditionFailed, PreconditionFailed);

    private readonly Task<Result> _successTask = AutoComplete();

    private static Task<Result> AutoComplete()
    {
        var success = Result.Success();
        success.PreventUncheckedError();
        return Task.FromResult(success);
    }

    private static Task<Result> CreateError(TrackCallDroppedCause cause, string message) =>
        Task.FromResult(Result.Error(new ErrorInfo<TrackCallDroppedCause>(cause, message)));

    private static Task<Result> Fail(Exception e)
    {
        Logger.Error(e, ExceptionDescriptionText);
        return Task.FromResult(Result.Error(null, ExceptionDescriptionText));
    }

    /// <summary>Creates and queues a track call.</summary>
    /// <param name="trace">The log message, which may contain {0} for <paramref name="a"/> and {1} for <paramref name="b"/>.</param>
    /// <param name="describe">Returns the arguments for the log if the call is invalid.</param>
    private Task<Result> AddCall(
        string trace,
        Func<TrackCallFactoryBase, TrackCallBase?> create,
        Func<ArgumentList> describe,
        bool isAutoCollected = false,
        object? a = null,
        object? b = null,
        [CallerMemberName] string operation = "")
    {
        if (!IsUsable())
        {
            return ServiceDisposedTask;
        }

        try
        {
            Logger.Trace(trace, a, b);
            var call = create(_trackService.GetTrackCallFactory()!);
            if (call is { IsValid: true })
            {
                call.IsAutoCollected = isAutoCollected;
                AddOwnCall(call);
                return _successTask;
            }

            if (call != null && _settings.LogInvalidTrackCalls)
            {
                LogInvalidCall(operation, describe);
            }

            return PreconditionFailedTask;
        }
        catch (Exception e)
        {
            return Fail(e);
        }
    }

    private static void LogInvalidCall(string operation, Func<ArgumentList> describe)
    {
        try
        {
            Logger.Error($"Bad TrackCall in BatchedTrackService.{operation}:{describe()}");
        }
        catch (Exception e)
        {
            Logger.Error(e, "Bad TrackCall logging exception");
        }
    }

    /// <summary>Queues a track call as soon as a player is signed in.</summary>
    /// <param name="player">The player whom the call is about, or null for the signed-in player.</param>
    private Task<Result> AddCallWhenReady(Pid? player, Func<Pid, Task<Result>> add)
    {
        if (!IsUsable())
        {
            return ServiceDisposedTask;
        }

        try
        {
            return _serviceClient.WaitForReady()!.CallbackOrForwardErrors(_ =>
            {
                var playerId = player ?? _serviceClient.Session?.PlayerId;
                return playerId == null ? PreconditionFailedTask : add(playerId.Value);
            });
        }
        catch (Exception e)
        {
            return Fail(e);
        }
    }
}
