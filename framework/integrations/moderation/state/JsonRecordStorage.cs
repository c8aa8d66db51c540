using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Stores records as JSON. Records that cannot be read are replaced with empty ones.</summary>
internal sealed class JsonRecordStorage(IPersistencyService storage, Logger logger)
{
    public T Read<T>(string key)
        where T : new()
    {
        if (storage.GetString(key, "") is not { Length: > 0 } text)
        {
            return new T();
        }

        try
        {
            return RecordJson.Read<T>(text) ?? new T();
        }
        catch (JsonFormatException e)
        {
            logger.Info("The persist data is not valid. Exception : " + e.Message);
            var empty = new T();
            Write(key, empty);
            return empty;
        }
    }

    public void Write(string key, object? value) => storage.SetString(key, RecordJson.Write(value), true);
}
