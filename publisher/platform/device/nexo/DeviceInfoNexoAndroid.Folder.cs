using Outside.Phone;
using Quenza.Core.QLogger;
using Quenza.Core.Util.Storage.Profiling;

namespace Quenza.Core.Platform;

public partial class DeviceInfoNexoAndroid
{
    private const string TestFileName = "ec4b297d59178d25616a06de5d8aa5ed.txt";
    private const string DataFolderMessage = "Application.DataFolder: {0}";

    /// <summary>
    /// The engine's data folder, or a folder in the phone's internal storage if the program cannot write to the engine's folder.
    /// </summary>
    public override string PersistentDataPath
    {
        get
        {
            var dataFolder = base.PersistentDataPath;
            if (IsWritable(dataFolder, fallbackFolder: dataFolder))
            {
                return dataFolder;
            }

            var internalFolder = FindInternalFolder(dataFolder);
            if (string.IsNullOrEmpty(internalFolder))
            {
                return dataFolder;
            }

            if (IsWritable(internalFolder, fallbackFolder: dataFolder))
            {
                Log<DeviceInfoNexoAndroid>.Info("Using the internal file directory for DeviceInfo.PersistentDataPath: {0}", internalFolder);
                return internalFolder;
            }

            Log<DeviceInfoNexoAndroid>.Warn(
                "Error while attempting to write to internal files directory.  Defaulting to " + DataFolderMessage, dataFolder);
            return dataFolder;
        }
    }

    /// <summary>Returns the program's folder in the phone's internal storage, or null if it cannot be determined.</summary>
    /// <param name="dataFolder">The engine's data folder, which is only written to the log.</param>
    private static string? FindInternalFolder(string dataFolder)
    {
        try
        {
            var internalFolder = GetCurrentActivity().Call<JavaObject>("getFilesDir")!.Call<string>("getAbsolutePath");
            if (string.IsNullOrEmpty(internalFolder))
            {
                Log<DeviceInfoNexoAndroid>.Warn(
                    "getFilesDir().getAbsolutePath() return null or empty.  Using " + DataFolderMessage, dataFolder);
                return null;
            }

            return internalFolder;
        }
        catch (Exception e)
        {
            Log<DeviceInfoNexoAndroid>.Warn(
                e, "Exception while getting the Android file directory.  Defaulting to " + DataFolderMessage, dataFolder);
            return null;
        }
    }

    /// <summary>Returns whether the program can write files to a folder. Logs a warning if not.</summary>
    /// <param name="fallbackFolder">The folder that is used instead, which is only written to the log.</param>
    private static bool IsWritable(string folder, string fallbackFolder)
    {
        const string TestText = "test";
        try
        {
            var testFile = Path.Combine(folder, TestFileName);
            File.WriteAllText(testFile, TestText);
            StorageProfiler.RegisterStorageOutputTransfer(testFile, (ulong)TestText.Length);
            File.Delete(testFile);
            return true;
        }
        catch (Exception e)
        {
            Log<DeviceInfoNexoAndroid>.Warn(
                e, "Exception while attempting to write to internal files directory.  Defaulting to " + DataFolderMessage, fallbackFolder);
            return false;
        }
    }
}
