using Nexo;

namespace Quenza.Core.Util;

/// <summary>Copies files to a browser's persistent storage. Always fails, because the program does not run in browsers.</summary>
public static class WebGLSyncFileWrapper
{
    public static Task<string> SyncFilesWithDb()
    {
        EngineConsole.LogError("This method should only be called on WebGL platform, and not on Nexo Editor.");
        return Task.FromResult("Invalid Platform");
    }
}
