namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of events for the publisher's analytics.</summary>
public abstract class QEvent
{
    /// <summary>Throws a <see cref="ValidationException"/> if a mandatory value is missing.</summary>
    public abstract void Validate();

    internal abstract QLogEventBatchRecord BuildBatch(string qAppId, string locale, long clientDeviceTs, int index);
}
