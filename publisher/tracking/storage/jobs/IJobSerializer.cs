namespace Quenza.Qdk.Services.Common;

/// <summary>Writes a job as a line of text, and reads it back.</summary>
public interface IJobSerializer<T>
{
    string? Serialize(T job);

    /// <summary>The job of a line; none when the line cannot be read.</summary>
    /// <param name="data">What stands before the last comma.</param>
    /// <param name="additional">What stands after it.</param>
    T? Deserialize(string data, string additional);

    /// <summary>Whether a job that was read back can be used.</summary>
    bool IsValid(T job) => true;

    /// <summary>By what a job is known, also in the next run. A job that has no stamp yet gets one.</summary>
    /// <remarks>Where lines hold no stamp, each object is a job of its own, and known by another stamp in each run.</remarks>
    JobStamp GetStamp(T job, out bool isNew) => PassingStamps.Of(job!, out isNew);
}

/// <summary>Tells jobs apart.</summary>
public readonly record struct JobStamp(string BatchUuid, int BatchIndex)
{
    /// <summary>Whether the job's line does not hold it, so that a second line of the job would be a second job after a restart.</summary>
    internal bool IsPassing { get; init; }
}

/// <summary>A job as it is kept.</summary>
internal readonly record struct JobLine(JobStamp Stamp, string Text);
