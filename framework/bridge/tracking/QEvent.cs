namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Something that has happened or become known, for the publisher's statistics.</summary>
public abstract class QEvent
{
    /// <summary>Throws a <see cref="ValidationException"/> when something is missing.</summary>
    public abstract void Validate();

    internal abstract QLogEventBatchRecord BuildBatch(string qAppId, string locale, long clientDeviceTs, int index);
}
