using Nexo;
using Vrelworks.Framework.Core.Crypto;
using Vrelworks.Framework.Core.File;
using Vrelworks.Framework.Logging;
using Disk = System.IO.File;

namespace Vrelworks.Framework.Services.Analytics.Events.Buffers;

/// <summary>Reads and writes a file with one encrypted event per line, oldest first.</summary>
internal static class EventFile
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(EventFile));

    /// <summary>Reads all events and skips damaged lines.</summary>
    public static List<Event> Read(string path)
    {
        var events = new List<Event>();
        try
        {
            using var converter = new RijndaelConverter(EventEncryption.Key, EventEncryption.IV);
            foreach (var line in Disk.Exists(path) ? LockedFile.RetryWhileLocked(() => Disk.ReadLines(path)) : [])
            {
                try
                {
                    if (!string.IsNullOrWhiteSpace(line) && Event.FromJson(converter.Decrypt(line)) is { } ev)
                    {
                        events.Add(ev);
                    }
                }
                catch (Exception e)
                {
                    Logger.Error("A line of the buffer cannot be read: {0}", e.Message);
                }
            }
        }
        catch (IOException e)
        {
            Logger.Error("Failed to load from buffer", e);
        }

        return events;
    }

    /// <summary>Replaces the contents of the file atomically.</summary>
    public static void Write(string path, IEnumerable<Event> events)
    {
        var unfinished = path + ".tmp";
        try
        {
            using (var writer = new EncryptedLocalWriter(unfinished, EventEncryption.Key, EventEncryption.IV))
            {
                foreach (var ev in events)
                {
                    if (Write(ev) is { } line)
                    {
                        writer.WriteLine(line);
                    }
                }
            }

            FileSystem.Replace(unfinished, path);
        }
        catch (Exception e)
        {
            Logger.Error("Failed to write the buffer", e);
        }
    }

    private static string? Write(Event ev)
    {
        try
        {
            return ev.ToJson();
        }
        catch (Exception e)
        {
            Logger.Debug("An error occured while serializing & writing event to stream.", e);
            return null;
        }
    }
}
