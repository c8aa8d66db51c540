namespace Quenza.Qdk.Services.Common;

/// <summary>A file with one job to a line.</summary>
internal sealed class JobFile(string path)
{
    public string Path { get; } = path;

    /// <summary>The job of each line, also of those that are done; the default for lines that cannot be read.</summary>
    public List<JobStamp> Lines { get; } = [];

    /// <summary>How many of the lines are still needed.</summary>
    public int Needed { get; set; }

    /// <summary>In bytes.</summary>
    public long Size { get; set; }
}
