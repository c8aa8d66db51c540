using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util.Storage.Profiling;

namespace Quenza.Core.Platform;

public partial class DeviceInfoNexoAndroid
{
    private const string TestFileName = "ec4b297d59178d25616a06de5d8aa5ed.txt";
    private const string DataFolderMessage = "Application.DataFolder: {0}";

    /// <summary>The engine's folder; the phone's internal one when nothing can be written there.</summary>
    public override string PersistentDataPath
    {
        get
        {
            var path = base.PersistentDataPath;
            if (IsWritable(path, path) || FindInternalFolder(path) is not { Length: > 0 } files)
            {
                return path;
            }

            if (IsWritable(files, path))
            {
                Log<DeviceInfoNexoAndroid>.Info("Using the internal file directory for DeviceInfo.PersistentDataPath: {0}", files);
                return files;
            }

            Log<DeviceInfoNexoAndroid>.Warn("Error while attempting to write to internal files directory.  Defaulting to " + DataFolderMessage, path);
            return path;
        }
    }

    private static string? FindInternalFolder(string enginePath)
    {
        try
        {
            var files = GetCurrentActivity().Call<JavaObject>("getFilesDir")!.Call<string>("getAbsolutePath");
            if (string.IsNullOrEmpty(files))
            {
                Log<DeviceInfoNexoAndroid>.Warn("getFilesDir().getAbsolutePath() return null or empty.  Using " + DataFolderMessage, enginePath);
            }

            return files;
        }
        catch (Exception e)
        {
            Log<DeviceInfoNexoAndroid>.Warn(e, "Exception while getting the Android file directory.  Defaulting to " + DataFolderMessage, enginePath);
            return null;
        }
    }

    private static bool IsWritable(string folder, string enginePath)
    {
        try
        {
            var probe = Path.Combine(folder, TestFileName);
            File.WriteAllText(probe, "test");
            StorageProfiler.RegisterStorageOutputTransfer(probe, 4);
            File.Delete(probe);
            return true;
        }
        catch (Exception e)
        {
            Log<DeviceInfoNexoAndroid>.Warn(
                e, "Exception while attempting to write to internal files directory.  Defaulting to " + DataFolderMessage, enginePath);
            return false;
        }
    }
}
