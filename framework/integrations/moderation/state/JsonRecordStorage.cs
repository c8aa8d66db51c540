using Nexo;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Persistence;

namespace Vrelworks.Framework.Services.Swiftmote;

/// <summary>Stores records as JSON. Records that cannot be read are replaced with empty ones.</summary>
internal sealed class JsonRecordStorage(IPersistencyService persistencyService, Logger logger)
{
    public T Read<T>(string key)
        where T : new()
    {
        var json = persistencyService.GetString(key, "");
        if (string.IsNullOrEmpty(json))
        {
            return new T();
        }

        try
        {
            return RecordJson.Read<T>(json) ?? new T();
        }
        catch (JsonFormatException e)
        {
            logger.Info("The persist data is not valid. Exception : " + e.Message);

            // Replaces the invalid record, which would otherwise be logged each time.
            var emptyRecord = new T();
            Write(key, emptyRecord);
            return emptyRecord;
        }
    }

    public void Write(string key, object? value) => persistencyService.SetString(key, RecordJson.Write(value), flush: true);
}
