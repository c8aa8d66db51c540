using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Validation;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Json
{
    public interface IJsonSerializable<T>
    {
        string? ToJson();

        /// <summary>Takes the values of a text. Null when that has failed; what was read until then stays.</summary>
        T? FromJson(string? value);
    }
}

namespace Vrelworks.Framework.Core.Validation
{
    public interface IValidatable
    {
        bool Validate();
    }
}

namespace Vrelworks.Framework.Core.Infra
{
    /// <summary>A record that is written to JSON and filled from it; members that a text leaves out keep their values.</summary>
    public abstract class SerializableBaseObject : IJsonSerializable<SerializableBaseObject>
    {
        private Logger Logger => Logger.Factory.Create(GetType());

        public virtual string? ToJson() => JsonExtensions.Serialize(this, Logger);

        /// <summary>Throws error 60400017 when the text is not one JSON object that fits.</summary>
        public virtual SerializableBaseObject FromJson(string? value)
        {
            JsonFilling.Fill(this, value);
            return this;
        }

        public virtual bool PopulateFromJson(string? json)
        {
            try
            {
                FromJson(json);
                return true;
            }
            catch (Exception e)
            {
                Logger.Error("An exception occured during populating from JSON.", e);
                return false;
            }
        }
    }

    /// <summary>A record of the signed web layer: JSON both ways, and a rule for what is valid.</summary>
    public abstract class VXObj : IJsonSerializable<VXObj>, IValidatable
    {
        public string? ToJson() => JsonExtensions.Serialize<object>(this);

        public VXObj FromJson(string? value)
        {
            JsonFilling.Fill(this, value);
            return this;
        }

        public abstract bool Validate();
    }

    internal static class JsonFilling
    {
        public static void Fill(object target, string? json)
        {
            try
            {
                Nexo.RecordJson.Populate(target, json ?? "");
            }
            catch (Nexo.JsonFormatException e)
            {
                throw VXExceptionHelper.CreateException(VXCoreErrors.JsonParseError, e);
            }
        }
    }
}
