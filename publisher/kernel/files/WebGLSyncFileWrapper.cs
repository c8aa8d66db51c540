using Nexo;

namespace Quenza.Core.Util;

/// <summary>Stands where browsers copy their files into a lasting store; everywhere else there is nothing to copy.</summary>
public static class WebGLSyncFileWrapper
{
    public static Task<string> SyncFilesWithDb()
    {
        EngineConsole.LogError("This method should only be called on WebGL platform, and not on Nexo Editor.");
        return Task.FromResult("Invalid Platform");
    }
}
