namespace Quenza.Qdk.Services.Common;

/// <summary>A text file with one line per job.</summary>
internal sealed class JobFile(string path)
{
    public string Path { get; } = path;

    /// <summary>The job ID of each line, including lines of completed jobs. Unreadable lines have an empty ID.</summary>
    public List<JobId> JobIds { get; } = [];

    /// <summary>The number of lines that are still needed.</summary>
    public int NeededLineCount { get; set; }

    /// <summary>The size of the file in bytes.</summary>
    public long Size { get; set; }
}
