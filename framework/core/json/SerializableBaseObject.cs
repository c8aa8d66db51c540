using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Json;
using Vrelworks.Framework.Core.Validation;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Json
{
    /// <summary>An object that can be converted to JSON and updated from JSON.</summary>
    public interface IJsonSerializable<T>
    {
        string? ToJson();

        /// <summary>Updates this object from JSON and returns it. On failure, returns null or throws, depending on the type.</summary>
        /// <remarks>Members that were read before the failure keep their new values.</remarks>
        T? FromJson(string? value);
    }
}

namespace Vrelworks.Framework.Core.Validation
{
    /// <summary>An object that can check whether its values are valid.</summary>
    public interface IValidatable
    {
        bool Validate();
    }
}

namespace Vrelworks.Framework.Core.Infra
{
    /// <summary>
    /// A record that can be converted to JSON and updated from JSON. Members that are missing in the JSON keep their values.
    /// </summary>
    public abstract class SerializableBaseObject : IJsonSerializable<SerializableBaseObject>
    {
        private Logger Logger => Logger.Factory.Create(GetType());

        public virtual string? ToJson() => JsonExtensions.Serialize(this, Logger);

        /// <summary>
        /// Updates this object from JSON and returns it. Throws an error with the code <see cref="VXCoreErrors.JsonParseError"/> if the
        /// text is not a matching JSON object.
        /// </summary>
        public virtual SerializableBaseObject FromJson(string? value)
        {
            JsonPopulator.Populate(this, value);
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

    /// <summary>
    /// Base class of records that are exchanged with the studio's backends. They can be serialized as JSON and validated.
    /// </summary>
    public abstract class VXObj : IJsonSerializable<VXObj>, IValidatable
    {
        public string? ToJson() => JsonExtensions.Serialize<object>(this);

        public VXObj FromJson(string? value)
        {
            JsonPopulator.Populate(this, value);
            return this;
        }

        public abstract bool Validate();
    }

    internal static class JsonPopulator
    {
        public static void Populate(object target, string? json)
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
