using System.Text;

namespace Quenza.Qdk.Services.Common;

/// <summary>Converts jobs to lines of text and back.</summary>
public interface IJobSerializer<T>
{
    string? Serialize(T job);

    /// <summary>Recreates a job from the two parts of a stored line, or returns null if they cannot be read.</summary>
    /// <param name="data">The part of the line before the last comma.</param>
    /// <param name="additional">The part of the line after the last comma.</param>
    T? Deserialize(string data, string additional);

    /// <summary>Returns whether a deserialized job can be used.</summary>
    bool IsValid(T job) => true;

    /// <summary>Returns the ID of a job, which stays the same after a restart of the game. Assigns an ID if the job has none.</summary>
    /// <param name="isNew">Whether the ID has just been assigned.</param>
    /// <remarks>
    /// By default, the serialized text of a job contains no ID. Each object then counts as a separate job, and gets a different ID in each
    /// run.
    /// </remarks>
    JobId GetOrAssignJobId(T job, out bool isNew) => TemporaryJobIds.GetOrCreate(job!, out isNew);
}

/// <summary>Identifies a job by a UUID and an index. Several jobs can share the same UUID.</summary>
public readonly record struct JobId(string BatchUuid, int BatchIndex)
{
    /// <summary>
    /// Whether the ID exists only in memory. After a restart, the job gets a new ID, and two lines for the same job count as two jobs.
    /// </summary>
    internal bool IsTemporary { get; init; }
}

/// <summary>A job's ID and the text to store.</summary>
internal readonly record struct JobLine(JobId Id, string Text)
{
    /// <summary>Returns the number of bytes that the line takes up in a file, including the line feed.</summary>
    public int GetStoredByteCount() => Encoding.UTF8.GetByteCount(Text) + 1;
}
