/*
 * Turns the arguments of a Log method into a queued track call and a result. AddCall checks that
 * the service is usable, traces, lets the factory create the call, tests its validity and queues
 * it; exceptions in the steps after the first check become error results. AddCallWhenReady puts a
 * wait for sign-in in front and hands on the player ID. The results for disposal and failed
 * preconditions are built once and shared.
 */
using System.Runtime.CompilerServices;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Code shared by the methods that log track calls.</content>
public partial class BatchedTrackService
{
    private static readonly Task<Result> ServiceDisposedTask =
        CreateDroppedError(TrackCallDroppedCause.ServiceDisposed, DisposedCauseMessage);
    private static readonly Task<Result> PreconditionFailedTask =
        CreateDroppedError(TrackCallDroppedCause.PreconditionFailed, PreconditionFailedMessage);

    private readonly Task<Result> _successTask = AutoComplete();

    /// <summary>
    /// The result is marked once, before it is shared, which covers each Log method that returns
    /// _successTask.
    /// </summary>
    private static Task<Result> AutoComplete()
    {
        var success = Result.Success();
        success.PreventUncheckedError();
        return Task.FromResult(success);
    }

    private static Task<Result> CreateDroppedError(TrackCallDroppedCause cause, string message) =>
        Task.FromResult(Result.Error(new ErrorInfo<TrackCallDroppedCause>(cause, message)));

    /// <summary>
    /// Passes no error info, so unlike CreateDroppedError the result carries no
    /// TrackCallDroppedCause; the exception itself goes only to the log.
    /// </summary>
    private static Task<Result> CreateExceptionError(Exception e)
    {
        Logger.Error(e, ExceptionDescriptionText);
        return Task.FromResult(Result.Error(error: null, ExceptionDescriptionText));
    }

    /// <summary>Creates and queues a track call.</summary>
    /// <param name="traceFormat">The log message. {0} stands for <paramref name="arg0"/> and {1} for <paramref name="arg1"/>.</param>
    /// <param name="formatArguments">Returns the arguments for the log if the call is invalid.</param>
    private Task<Result> AddCall(
        string traceFormat,
        Func<TrackCallFactoryBase, TrackCallBase?> createCall,
        Func<ArgumentInterpolatedStringHandler> formatArguments,
        bool isAutoCollected = false,
        object? arg0 = null,
        object? arg1 = null,
        [CallerMemberName] string operation = "")
    {
        if (!IsUsable())
        {
            return ServiceDisposedTask;
        }

        try
        {
            Logger.Trace(traceFormat, arg0, arg1);
            var call = createCall(_trackService.GetTrackCallFactory()!);
            if (call is { IsValid: true })
            {
                // Set before queueing, so that the queue receives the call with its flag in place.
                call.IsAutoCollected = isAutoCollected;
                AddTrackCallWithoutCopy(call);
                return _successTask;
            }

            // A null call is refused without this log entry; both kinds of refusal give
            // PreconditionFailed.
            if (call != null && _settings.LogInvalidTrackCalls)
            {
                LogInvalidCall(operation, formatArguments);
            }

            return PreconditionFailedTask;
        }
        catch (Exception e)
        {
            return CreateExceptionError(e);
        }
    }

    private static void LogInvalidCall(string operation, Func<ArgumentInterpolatedStringHandler> formatArguments)
    {
        // formatArguments can throw, for example on a null array. Without this catch, AddCall
        // would return an exception error instead of PreconditionFailed.
        try
        {
            Logger.Error($"Bad TrackCall in BatchedTrackService.{operation}:{formatArguments()}");
        }
        catch (Exception e)
        {
            Logger.Error(e, "Bad TrackCall logging exception");
        }
    }

    /// <summary>Queues a track call as soon as a player is signed in.</summary>
    /// <param name="overridePlayerId">The player that the call is about, or null for the signed-in player.</param>
    private Task<Result> AddCallWhenReady(Pid? overridePlayerId, Func<Pid, Task<Result>> addCall)
    {
        if (!IsUsable())
        {
            return ServiceDisposedTask;
        }

        try
        {
            return _serviceClient.WaitForReady()!.CallbackOrForwardErrors(_ =>
            {
                // Read only after the wait, when the session can exist. With neither an override
                // nor a session, addCall does not run.
                var playerId = overridePlayerId ?? _serviceClient.Session?.PlayerId;
                return playerId == null ? PreconditionFailedTask : addCall(playerId.Value);
            });
        }
        catch (Exception e)
        {
            return CreateExceptionError(e);
        }
    }
}
