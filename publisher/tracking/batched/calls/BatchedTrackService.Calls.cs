using System.Runtime.CompilerServices;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>What the operations for legacy calls have in common.</summary>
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

    /// <summary>Queues a legacy call.</summary>
    /// <param name="trace">Tells the log of the call, and may speak of <paramref name="a"/> and <paramref name="b"/>.</param>
    /// <param name="describe">Gives the arguments for the log, should the call be refused.</param>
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

    /// <summary>Queues a legacy call once a player is signed in, who is the one in question unless the caller names another.</summary>
    private Task<Result> AddCallWhenReady(Pid? player, Func<Pid, Task<Result>> add)
    {
        if (!IsUsable())
        {
            return ServiceDisposedTask;
        }

        try
        {
            return _serviceClient.WaitForReady()!.CallbackOrForwardErrors(
                _ => (player ?? _serviceClient.Session?.PlayerId) is { } known ? add(known) : PreconditionFailedTask);
        }
        catch (Exception e)
        {
            return Fail(e);
        }
    }
}
