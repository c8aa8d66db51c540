using System.Text;

namespace Quenza.Core.JsonUtil;

/// <summary>Writes JSON token by token. Commas come by themselves.</summary>
public interface IJsonWriter
{
    void WriteNull();

    void Write(bool b);

    void Write(int i);

    void Write(long l);

    /// <summary>Seven significant digits.</summary>
    void Write(float f);

    /// <summary>Fifteen significant digits.</summary>
    void Write(double d);

    /// <summary>A string; null for none.</summary>
    void Write(string? str);

    /// <summary>
    /// Copies JSON that was made elsewhere, without its white space, and throws when it is malformed. Inside an object it may hold
    /// members.
    /// </summary>
    void WriteSerialized(string str);

    /// <inheritdoc cref="WriteSerialized(string)"/>
    /// <param name="validate">Without it the text is copied as it stands.</param>
    void WriteSerialized(StringBuilder sb, bool validate = true);

    void PutNull(string key);

    void Put(string key, bool b);

    void Put(string key, int i);

    void Put(string key, long l);

    void Put(string key, float f);

    void Put(string key, double d);

    void Put(string key, string? str);

    void PutSerialized(string key, string str);

    /// <param name="length">How many elements to expect; a hint.</param>
    void ArrayBegin(int length = 0);

    void ArrayEnd();

    /// <param name="length">How many members to expect; a hint.</param>
    void ObjectBegin(int length = 0);

    void ObjectEnd();

    /// <summary>The name of the next member.</summary>
    void ObjectKey(string str);
}

/// <summary>What a writer can stand in.</summary>
public enum GroupType
{
    Array = 0,
    Object = 1,
}
