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
            if (!Disk.Exists(path))
            {
                return events;
            }

            using var converter = new RijndaelConverter(EventEncryption.Key, EventEncryption.IV);
            foreach (var line in LockedFile.RetryWhileLocked(() => Disk.ReadLines(path)))
            {
                if (ParseLine(line, converter) is { } storedEvent)
                {
                    events.Add(storedEvent);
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
        var temporaryPath = path + ".tmp";
        try
        {
            using (var writer = new EncryptedLocalWriter(temporaryPath, EventEncryption.Key, EventEncryption.IV))
            {
                foreach (var bufferedEvent in events)
                {
                    if (Serialize(bufferedEvent) is { } line)
                    {
                        writer.WriteLine(line);
                    }
                }
            }

            FileSystem.Replace(temporaryPath, path);
        }
        catch (Exception e)
        {
            Logger.Error("Failed to write the buffer", e);
        }
    }

    /// <summary>Parses the event in a line of the file. Returns null if the line is empty or damaged.</summary>
    private static Event? ParseLine(string line, RijndaelConverter converter)
    {
        if (string.IsNullOrWhiteSpace(line))
        {
            return null;
        }

        try
        {
            return Event.FromJson(converter.Decrypt(line));
        }
        catch (Exception e)
        {
            Logger.Error("A line of the buffer cannot be read: {0}", e.Message);
            return null;
        }
    }

    private static string? Serialize(Event bufferedEvent)
    {
        try
        {
            return bufferedEvent.ToJson();
        }
        catch (Exception e)
        {
            Logger.Debug("An error occured while serializing & writing event to stream.", e);
            return null;
        }
    }
}
