using Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Qdk;

/// <content>A queue of steps that fill a data object, and the data that requests need.</content>
public abstract partial class QApiServiceInternalAbstract
{
    /// <summary>A data object that is filled step by step.</summary>
    public interface IChainedDataBuildable<TOptions>
    {
        /// <summary>The reason why the data could not be loaded, or null if there was no error.</summary>
        string? ErrorMessage { get; set; }

        /// <summary>Returns whether all data that the options require is available.</summary>
        bool IsReady(TOptions options);
    }

    /// <summary>Runs steps one after the other until the data is ready or a step fails.</summary>
    public class ChainedDataBuilderQueue<TData, TOptions>(TData collectedData, TOptions requiredValues, Logger logger)
        where TData : IChainedDataBuildable<TOptions>
    {
        private readonly Queue<Action<TData, Action<bool>>> _queue = [];

        /// <param name="step">Fills in a part of the data. Must call its second argument once, with true if the step succeeded.</param>
        public void Enqueue(Action<TData, Action<bool>> step) => _queue.Enqueue(step);

        public bool HasNext() => _queue.Count > 0;

        /// <param name="onComplete">
        /// Called once, possibly before this method returns. An exception that it throws does not count as a failed step.
        /// </param>
        public void Run(Action<TData>? onComplete)
        {
            logger.Debug("Executing the queue.");
            RunNextStep(() => SafeInvoker.Raise(onComplete, collectedData));
        }

        private void RunNextStep(Action onEnd)
        {
            logger.Debug("Running the next callback in queue.");
            if (!_queue.TryDequeue(out var step))
            {
                logger.Error(
                    "Queue is empty. Finalizing now... The implementation should be wrong or no callback has been queued. (Is Ready: {0}, Options: {1})",
                    collectedData.IsReady(requiredValues),
                    requiredValues);
                onEnd();
                return;
            }

            try
            {
                step(collectedData, isSuccessful => HandleStepResult(isSuccessful, onEnd));
            }
            catch (Exception e)
            {
                logger.Error("The requirements could not be gathered.", e);
                HandleStepResult(isSuccessful: false, onEnd);
            }
        }

        private void HandleStepResult(bool isSuccessful, Action onEnd)
        {
            if (!isSuccessful)
            {
                logger.Debug(
                    "One of the callbacks result in failure. Finalizing... (Remaining callback(s): {0}, Options: {1})",
                    _queue.Count,
                    requiredValues);
                collectedData.ErrorMessage ??= "An error occurred during the callback execution in the queue.";
                onEnd();
            }
            else if (collectedData.IsReady(requiredValues))
            {
                logger.Debug(
                    "Data is ready with given options. Finalizing... (Remaining callback(s): {0}, Options: {1})",
                    _queue.Count,
                    requiredValues);
                onEnd();
            }
            else
            {
                RunNextStep(onEnd);
            }
        }
    }

    public class RequirementsCallbackQueue(RequirementsData collectedData, RequirementsOptions requiredValues, Logger logger)
        : ChainedDataBuilderQueue<RequirementsData, RequirementsOptions>(collectedData, requiredValues, logger);

    /// <summary>The data that is required to send a request, or the reason why this data is not available.</summary>
    public class RequirementsData : IChainedDataBuildable<RequirementsOptions>
    {
        public string? QAppId { get; set; }

        public string? Qid { get; set; }

        public VJwtToken? VJwtToken { get; set; }

        public QJwtToken? QJwtToken { get; set; }

        public virtual string? ErrorMessage { get; set; }

        public virtual bool IsReady(RequirementsOptions options)
        {
            var isDataMissing = (options.HasFlag(RequirementsOptions.QAppId) && string.IsNullOrEmpty(QAppId))
                || (options.HasFlag(RequirementsOptions.Qid) && string.IsNullOrEmpty(Qid))
                || (options.HasFlag(RequirementsOptions.VJwtToken) && VJwtToken == null)
                || (options.HasFlag(RequirementsOptions.QJwtToken) && QJwtToken == null);
            return !isDataMissing;
        }

        /// <summary>Returns a description for the log. Shows only whether tokens are available, because they are secret.</summary>
        public override string ToString() =>
            $"{nameof(RequirementsData)}(QAppId={QAppId}, Qid={Qid}, VJwtToken={VJwtToken != null}, "
            + $"QJwtToken={QJwtToken != null}, ErrorMessage={ErrorMessage})";
    }
}
